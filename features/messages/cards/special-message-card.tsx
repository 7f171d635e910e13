import { blockText } from "#client/thread/message-text.ts";
import type { SpecialMessageBlock } from "./special-block.ts";
import type { MessageBubbleProps } from "../types.ts";
import { QuietLine } from "./quiet-line.tsx";

export interface SpecialMessageCardProps extends Pick<
  MessageBubbleProps,
  | "actionProps"
  | "bots"
  | "members"
  | "onOpenBot"
  | "onHelperToggle"
  | "backgroundTasks"
  | "onJump"
  | "userBubble"
> {
  special: SpecialMessageBlock;
}

export function SpecialMessageCard({ special, actionProps }: SpecialMessageCardProps) {
  const text =
    special.kind === "background_task" ? special.title : blockText({ blocks: [special] });
  return <QuietLine text={text} actionProps={actionProps} />;
}
