import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { isSpecialMessageBlock, type SpecialMessageBlock } from "../cards/special-block.ts";

/** What one bubble or one card draws of a message. */
export type MessageStretch =
  | { key: string; special: SpecialMessageBlock }
  | { key: string; message: LoadedMessage };

/** In the order of the blocks. A message without special blocks is one stretch: itself. */
export function messageStretches(message: LoadedMessage): MessageStretch[] {
  if (!message.blocks.some(isSpecialMessageBlock)) return [{ key: "content:0", message }];
  const stretches: MessageStretch[] = [];
  let content: MessageBlock[] | undefined;
  for (const block of message.blocks) {
    if (isSpecialMessageBlock(block)) {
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
