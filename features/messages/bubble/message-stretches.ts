import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { isSpecialMessageBlock, type SpecialMessageBlock } from "../cards/work/special-block.ts";

/** What one bubble or one card draws of a message. */
export type MessageStretch =
  | { key: string; special: SpecialMessageBlock }
  | { key: string; message: LoadedMessage };

/** Thousands of cards would stall the chat. The blocks behind these share one bubble, as text. */
const MAX_STRETCHES = 100;

/** In the order of the blocks. A message without special blocks is one stretch: itself. */
export function messageStretches(message: LoadedMessage): MessageStretch[] {
  if (!message.blocks.some(isSpecialMessageBlock)) return [{ key: "content:0", message }];
  const stretches: MessageStretch[] = [];
  let content: MessageBlock[] | undefined;
  for (const block of message.blocks) {
    if (isSpecialMessageBlock(block) && stretches.length < MAX_STRETCHES) {
      content = undefined;
      const name = block.kind === "subagent" ? block.agentId : stretches.length;
      stretches.push({ key: `${block.kind}:${name}`, special: block });
    } else if (content) {
      content.push(block);
    } else {
      content = [block];
      const key = `content:${stretches.length}`;
      stretches.push({ key, message: { ...message, blocks: content } });
    }
  }
  return stretches;
}
