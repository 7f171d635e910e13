import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { LoadedMessage } from "../thread/loaded-thread.ts";

/** A bot rings the person with a message that begins with this block. */
export const callRequestBlock = ([first]: readonly MessageBlock[]) =>
  first?.kind === "call_request" ? first : undefined;

/** The oldest request that still rings. */
export function ringingCall(
  messages: readonly Pick<LoadedMessage, "role" | "blocks">[],
  now = Date.now(),
) {
  for (const { role, blocks } of messages) {
    const request = role === "bot" && Array.isArray(blocks) ? callRequestBlock(blocks) : undefined;
    if (request?.status !== "ringing" || Date.parse(request.expiresAt) <= now) continue;
    const { callId, reason, opening, expiresAt } = request;
    return { callId, reason, opening, expiresAt };
  }
  return null;
}
