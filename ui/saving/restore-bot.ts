/*
 * Restores an archived bot by its id; errors reach the caller.
 */
import { rpc } from "#client/api/rpc.ts";

export async function restoreArchivedBot(botId: string): Promise<void> {
  await rpc("bots/restore", { botId });
}
