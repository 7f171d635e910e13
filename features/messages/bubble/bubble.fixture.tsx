import { render } from "@testing-library/react";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { ThreadReadOnlyContext } from "../context.ts";
import type { MessageBubbleProps } from "../types.ts";
import { MessageBubble } from "./message-bubble.tsx";

const ada = { id: "ada", name: "Ada", color: "#FF0000" };

/** Renders a message of the bot Ada, and returns it. */
export function show(
  blocks: MessageBlock[],
  { isReadOnly = false, ...change }: Partial<MessageBubbleProps> & { isReadOnly?: boolean } = {},
) {
  const message = { id: "m", threadId: "t", role: "bot" as const, botId: "ada", blocks };
  const props: MessageBubbleProps = {
    message,
    botId: "ada",
    botName: "Ada",
    showBotSenderName: false,
    bots: [ada],
    canAnswer: true,
    canDismiss: false,
    actionProps: {},
    onAnswer: () => Promise.resolve(),
    onOpenBot: () => {},
    onOpenComputer: () => {},
    onPreviewMarkdown: () => {},
    onPreviewImage: () => {},
    onTogglePeerReplies: () => {},
    onOpenPeerChat: () => {},
    onJump: () => {},
    ...change,
  };
  render(
    <ThreadReadOnlyContext value={isReadOnly}>
      <MessageBubble {...props} />
    </ThreadReadOnlyContext>,
  );
  return props.message;
}
