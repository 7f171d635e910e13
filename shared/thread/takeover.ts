import type { MessageBlock } from "#contract/messages/blocks.ts";
import { mapChanged } from "./keep-identity.ts";

/** The states of the card that asks the user to take over the bot's computer. */
export const TAKEOVER_COMPUTER_PENDING_STATE = "Needs you";
export const TAKEOVER_COMPUTER_DONE_STATE = "Done";
export const TAKEOVER_COMPUTER_SKIPPED_STATE = "Skipped";

export function takeoverComputerSettledState(reason: string): string {
  return ["skipped", "expired", "takeover-skipped"].includes(reason)
    ? TAKEOVER_COMPUTER_SKIPPED_STATE
    : TAKEOVER_COMPUTER_DONE_STATE;
}

/** Null when no card was waiting. */
export function releasedTakeoverComputerBlocks(
  blocks: MessageBlock[],
  reason: string,
): MessageBlock[] | null {
  const state = takeoverComputerSettledState(reason);
  const released = mapChanged(blocks, (block) =>
    block.kind === "computer" && block.state === TAKEOVER_COMPUTER_PENDING_STATE
      ? { ...block, state }
      : block,
  );
  return released === blocks ? null : released;
}
