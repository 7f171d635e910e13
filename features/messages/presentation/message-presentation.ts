/*
 * Picks one presentation for a list of blocks and returns it with the data that its view needs.
 * The choice runs through a fixed row of tests and stops at the first match, so the order of the
 * steps is the order of priority. No state is kept, and the blocks are only read.
 */
import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import { isApprovalAskBlock } from "#shared/tools/asks.ts";

type Ask = MessageBlockOf<"ask">;

/** The one way in which a stretch of a message is shown. */
export type MessagePresentation =
  | { kind: "instruction_undo"; botId: string; versionId: string; instructions: string }
  | { kind: "question"; ask: Ask }
  | { kind: "agent_event"; handoff: MessageBlockOf<"handoff"> }
  | { kind: "peer"; block: MessageBlockOf<"bot_message_sent" | "bot_message_received"> }
  | { kind: "channel"; block: MessageBlockOf<"channel_message"> }
  | { kind: "app_cards" }
  | { kind: "action_question"; ask: Ask }
  | { kind: "attachments" }
  | { kind: "text" };

/**
 * Takes the kinds first and the block later, so that the result can go straight into filter, find,
 * some or every, and the found block has the narrowed type.
 */
export const isBlockOf =
  <Kind extends MessageBlock["kind"]>(...kinds: Kind[]) =>
  (block: MessageBlock): block is MessageBlockOf<Kind> =>
    kinds.some((kind) => kind === block.kind);

/**
 * Null, undefined and an empty list all count as no actions.
 */
const hasActions = ({ actions }: Ask) => Boolean(actions?.length);

/** The first that applies; nothing else of the stretch shows. */
export function messagePresentation(blocks: readonly MessageBlock[]): MessagePresentation {
  const asks = blocks.filter(isBlockOf("ask"));
  const update = asks.find((ask) => ask.instructionUpdate?.undoVersionId)?.instructionUpdate;
  // Tested again because the check inside find doesn't narrow the type of what it returns.
  if (update?.undoVersionId) {
    const { botId, undoVersionId, after } = update;
    return { kind: "instruction_undo", botId, versionId: undoVersionId, instructions: after };
  }
  // An approval ask without actions passes neither this step nor the one for action questions, so
  // it doesn't decide the presentation.
  const question = asks.find((ask) => !isApprovalAskBlock(ask) && !hasActions(ask));
  if (question) return { kind: "question", ask: question };
  const handoff = blocks.find(isBlockOf("handoff"));
  if (handoff) return { kind: "agent_event", handoff };
  const peer = blocks.find(isBlockOf("bot_message_sent", "bot_message_received"));
  if (peer) return { kind: "peer", block: peer };
  const channel = blocks.find(isBlockOf("channel_message"));
  if (channel) return { kind: "channel", block: channel };
  // The length is checked because every is true of an empty list, which must end as text.
  if (blocks.length > 0 && blocks.every(isBlockOf("app_connect", "mcp_approval"))) {
    return { kind: "app_cards" };
  }
  const actionQuestion = asks.find(hasActions);
  if (actionQuestion) return { kind: "action_question", ask: actionQuestion };
  return { kind: blocks.some(isBlockOf("image", "file")) ? "attachments" : "text" };
}
