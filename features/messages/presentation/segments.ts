import type { MessageBlock } from "#contract/messages/blocks.ts";
import { isToolActivityBlock } from "#shared/thread/live-message.ts";
import { DISMISSED_CHOICE_ANSWER_ID } from "./choices.ts";

/** Newer servers send kinds that this client doesn't know. A new kind that it does goes in here. */
const knownKinds: Record<MessageBlock["kind"], true> = {
  text: true,
  card: true,
  ask: true,
  choice: true,
  app_connect: true,
  connect: true,
  computer: true,
  voice_call: true,
  call_request: true,
  meta: true,
  progress: true,
  steps: true,
  subagent: true,
  child_bot: true,
  background_task: true,
  cloud_agent: true,
  skill_draft: true,
  chart: true,
  mcp_approval: true,
  import_setup: true,
  image: true,
  file: true,
  handoff: true,
  channel_message: true,
  bot_message_sent: true,
  bot_message_received: true,
};

const hasKind = (blocks: readonly MessageBlock[], ...kinds: MessageBlock["kind"][]) =>
  blocks.some(({ kind }) => kinds.includes(kind));

/** What bots and channels tell each other takes the whole width of the list. */
export const isCenteredAgentEvent = (blocks: readonly MessageBlock[]): boolean =>
  hasKind(blocks, "handoff", "bot_message_sent", "bot_message_received", "channel_message");

export const messageHasInlineControls = (blocks: readonly MessageBlock[]): boolean =>
  hasKind(blocks, "ask", "app_connect", "mcp_approval");

/** The blocks of a message that its text card draws. */
export interface MessagePresentationSegment {
  kind: "content";
  blocks: MessageBlock[];
}

const isDrawnElsewhere = (block: MessageBlock) =>
  isToolActivityBlock(block) ||
  hasKind([block], "app_connect", "choice", "computer", "import_setup");

export function messagePresentationSegments(
  blocks: readonly MessageBlock[],
): MessagePresentationSegment[] {
  const content = blocks.filter((block) => !isDrawnElsewhere(block));
  return content.length > 0 ? [{ kind: "content", blocks: content }] : [];
}

const isVisible = (block: MessageBlock) =>
  Object.hasOwn(knownKinds, block.kind) &&
  block.kind !== "import_setup" &&
  !(block.kind === "choice" && block.answerId === DISMISSED_CHOICE_ANSWER_ID) &&
  !isToolActivityBlock(block);

export const hasVisibleMessagePresentation = (blocks: readonly MessageBlock[]): boolean =>
  blocks.some(isVisible);
