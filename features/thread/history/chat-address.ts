import type { ChatAddress } from "#client/api/thread-stream.ts";
import type { ThreadTarget } from "../types.ts";

/** As the server takes it: with one of the two alone. */
export function chatAddress({ botId, groupId }: ThreadTarget): ChatAddress | undefined {
  if (groupId) return { groupId };
  return botId ? { botId } : undefined;
}
