/*
 * The transcript hook is run on hand-made messages, without a server, to check which of them stay
 * visible and where the others end up. The small builders below give each message only the fields
 * that matter here.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { useThreadTranscript } from "./use-thread-transcript.ts";

const choice: MessageBlock = { kind: "choice", question: "Which?", options: [] };
const text: MessageBlock = { kind: "text", text: "Hello" };
const message = (id: string, ...blocks: MessageBlock[]): LoadedMessage => ({
  id,
  role: "bot",
  botId: "bot",
  blocks,
});
/**
 * A reaction is a plain user message whose only text is an emoji and which replies to another
 * message.
 */
const reaction = (id: string, to: string): LoadedMessage => ({
  id,
  role: "user",
  replyToMessageId: to,
  blocks: [{ kind: "text", text: "👍" }],
});

test("a choice that was put aside takes its message along when it says nothing else", () => {
  const messages = [message("a", choice), message("b", text, choice)];
  const { result } = renderHook(() => useThreadTranscript(messages));
  act(() => result.current.dismissChoice("a", "Which?"));
  act(() => result.current.dismissChoice("b", "Which?"));
  const { visibleMessages } = result.current.reactionView;
  // `toMatchObject` also compares the length of the list, so this proves that "a" is gone, while
  // "b" keeps its text beside the dismissed choice.
  expect(visibleMessages).toMatchObject([{ id: "b", blocks: [text, { answerId: "_dismissed" }] }]);
});

test("new bots and reactions are part of the messages that they belong to", () => {
  const bot: MessageBlock = { kind: "child_bot", botId: "new", name: "Nova", status: "created" };
  const messages = [message("a", bot), message("b", text), reaction("c", "b"), reaction("d", "b")];
  const { result } = renderHook(() => useThreadTranscript(messages));
  const view = result.current.reactionView;
  // Only "b" is left of four messages: the new bot of "a" becomes its mention, and "c" and "d"
  // become its count of 2.
  expect(view.visibleMessages).toEqual([messages[1]]);
  expect(view.reactions.get("b")?.get("👍")).toBe(2);
  expect(view.mentions.get("b")).toEqual([bot]);
  expect(view.foldedInto.get("a")).toBe("b");
});
