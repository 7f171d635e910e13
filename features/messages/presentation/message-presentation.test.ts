/*
 * Checks three decisions about a message: which single presentation wins for a list of blocks, how
 * a message is cut into stretches around a special block, and what a press on a peer's chip does.
 * The blocks below are shared by the tests and hold little more than what the rules look at. Most
 * rows of the table mix a winner with blocks that would win without it, so they pin the order of
 * the rules in messagePresentation.
 */
import { expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { readableBlocks } from "#shared/thread/readable-message.ts";
import { messageStretches } from "../bubble/message-stretches.ts";
import { peerChipPress } from "../bubble/peer-chip-press.ts";
import { messagePresentation } from "./message-presentation.ts";

const text: MessageBlock = { kind: "text", text: "Hi" };
const image: MessageBlock = { kind: "image", artifactId: "i", mimeType: "image/png", name: "i" };
/**
 * With neither actions nor an effect id, this ask counts as an open question.
 */
const question: MessageBlock = { kind: "ask", text: "Name?" };
const actions = [
  { id: "allow", label: "Allow" },
  { id: "deny", label: "Deny" },
];
/**
 * Its two actions alone keep it from being an open question, so it can only win at the later step
 * for asks with actions.
 */
const approval: MessageBlock = { kind: "ask", text: "Go?", approvalEffectId: "e", actions };
/**
 * The undoVersionId makes this win over all else; the empty texts beside it don't matter to the
 * choice.
 */
const undo: MessageBlock = {
  kind: "ask",
  text: "Changed",
  instructionUpdate: { botId: "b", before: "", after: "", reason: "", undoVersionId: "v" },
};
const handoff: MessageBlock = { kind: "handoff", fromBotId: "a", toBotId: "b", text: "" };
const server: MessageBlock = {
  kind: "mcp_approval",
  name: "Files",
  serverId: "s",
  transport: "streamable_http",
  endpoint: null,
  needsOAuth: false,
  status: "pending",
};

// Rank decides, not position: in the first row the undo comes last in the list and still wins. One
// text beside the server's card is enough to rule out app_cards, and an empty list falls through
// to text.
test.each<[string, MessageBlock[]]>([
  ["instruction_undo", [text, question, undo]],
  ["question", [handoff, question]],
  ["agent_event", [approval, handoff]],
  ["app_cards", [server]],
  ["action_question", [image, approval]],
  // A server may write null for what is absent.
  ["question", readableBlocks([{ ...question, actions: null }])],
  ["attachments", [text, image, server]],
  ["text", [text, server]],
  ["text", []],
])("%s comes before the rest", (kind, blocks) => {
  expect(messagePresentation(blocks).kind).toBe(kind);
});

test("special blocks stand between the bubbles of what is around them", () => {
  const agent: MessageBlock = {
    kind: "subagent",
    agentId: "a1",
    name: "",
    task: "",
    status: "running",
  };
  // The text and the image before the agent stay together in one bubble, and the text after it
  // starts another. The special stretch is known by its key, made of the block's kind and its
  // agentId.
  const message = { id: "m", role: "bot" as const, blocks: [text, image, agent, text] };
  const stretches = messageStretches(message);
  expect(stretches.map((each) => ("special" in each ? each.key : each.message.blocks))).toEqual([
    [text, image],
    "subagent:a1",
    [text],
  ]);
  const plain = { ...message, blocks: [text] };
  expect(messageStretches(plain)).toEqual([{ key: "content:0", message: plain }]);
});

test("a peer's chip opens its chat, or the replies folded below it", () => {
  // A chip that was received, with no replies to fold. Each case below changes only what it tests:
  // folded replies turn the press into a toggle, but not on a chip that was sent.
  const chip = { sent: false, replies: undefined, threadBotId: "a", peerBotId: "b" };
  expect(peerChipPress(chip)).toBe("open");
  expect(peerChipPress({ ...chip, replies: "collapsed" })).toBe("toggle");
  expect(peerChipPress({ ...chip, sent: true, replies: "collapsed" })).toBe("open");
  // A peer that is the thread's own bot leaves nothing to open, and neither does a thread whose
  // bot isn't known.
  expect(peerChipPress({ ...chip, peerBotId: "a" })).toBeUndefined();
  expect(peerChipPress({ ...chip, threadBotId: undefined })).toBeUndefined();
});
