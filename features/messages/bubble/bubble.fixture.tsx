/*
 * Builds a message bubble for tests out of little more than its blocks. `drawBubble` fills the
 * other props with defaults that do nothing, and `show` also renders the result. Changes to the
 * props are laid over the defaults, except the read-only flag, which reaches the bubble by
 * context.
 */
import { render } from "@testing-library/react";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { ThreadReadOnlyContext } from "../context.ts";
import type { MessageBubbleProps } from "../types.ts";
import { MessageBubble } from "./message-bubble.tsx";

const ada = { id: "ada", name: "Ada", color: "#FF0000" };

type Change = Partial<MessageBubbleProps> & { isReadOnly?: boolean };

/** A message of the bot Ada. */
export function drawBubble(blocks: MessageBlock[], { isReadOnly = false, ...change }: Change = {}) {
  const message = { id: "m", threadId: "t", role: "bot" as const, botId: "ada", blocks };
  // The changes are spread last, so a `message` among them replaces the one built above, blocks
  // included. The message returned is therefore read from these props.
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
  return {
    message: props.message,
    bubble: (
      <ThreadReadOnlyContext value={isReadOnly}>
        <MessageBubble {...props} />
      </ThreadReadOnlyContext>
    ),
  };
}

/** Renders a message of the bot Ada, and returns it. */
export function show(blocks: MessageBlock[], change?: Change) {
  const { message, bubble } = drawBubble(blocks, change);
  render(bubble);
  return message;
}
