import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import type { LatestRowKey } from "./types.ts";

export function latestThreadRowKey(
  messageId: string | undefined,
  unsentKeys: readonly string[] = [],
  own = false,
): LatestRowKey {
  return { messageId: messageId ?? null, unsentKeys, own };
}

/** The last message that didn't merely come in under another one. */
export function latestArrivalMessage(
  visible: readonly LoadedMessage[],
  markerOf: ReadonlyMap<string, string>,
): LoadedMessage | undefined {
  return visible.findLast(({ id }) => !markerOf.has(id));
}

const isFromOutside = ({ blocks }: LoadedMessage) =>
  blocks.some(({ kind }) => kind === "channel_message" || kind === "bot_message_received");

/** Some servers name the author of a message; elsewhere all that wasn't passed on is the user's. */
export function isOwnThreadMessage(
  message: (LoadedMessage & { userId?: string }) | undefined,
  userId: string,
): boolean {
  if (message?.role !== "user") return false;
  return message.userId ? message.userId === userId : !isFromOutside(message);
}
