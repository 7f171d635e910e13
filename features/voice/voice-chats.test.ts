/*
 * Checks how a thread's messages are grouped into voice chats, and what is then derived from a
 * chat: the reply to speak next, its summary and its length. Small builders make the messages, and
 * `outline` turns the grouped items into short strings, so that a whole grouping can be compared
 * at once. The functions need no service or device; the only state between calls is the identity
 * of items, which has a test of its own.
 */
import { describe, expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import {
  groupVoiceChats,
  latestSpokenCallReply,
  voiceChatDuration,
  type VoiceChatItem,
  voiceChatSummary,
} from "./voice-chats.ts";

function message(id: string, change: Partial<LoadedMessage> = {}): LoadedMessage {
  return { id, role: "bot", blocks: [{ kind: "text", text: id }], ...change };
}

/**
 * Seconds since the epoch, so that times in a test can be compared by eye.
 */
const at = (second: number) => ({ createdAt: new Date(second * 1000).toISOString() });

const spoken = (id: string, callId: string, runId?: string) =>
  message(id, { role: "user", callId, ...(runId && { runId }) });

/**
 * Carries no call unless `change` names one. The spaces around the title show that it is trimmed.
 */
const ended = (id: string, change: Partial<LoadedMessage> = {}, seconds?: number) =>
  message(id, {
    blocks: [{ kind: "voice_call", title: " Plans ", farewell: "", durationSeconds: seconds }],
    ...change,
  });

/**
 * A ring gives its reason as its text and has a length of its own. Its run is not taken as one
 * that answers the call.
 */
const ringing: MessageBlock = {
  kind: "call_request",
  callId: "a",
  reason: "Your train is late. Take the next one.",
  opening: "",
  status: "answered",
  expiresAt: "",
  durationSeconds: 42,
};

/**
 * A chat reads `key(ids)`, with a dot at the end once a marker has closed it: "call:a:2(3)" is the
 * second, still open chat of call a.
 */
const outline = (messages: LoadedMessage[]) =>
  groupVoiceChats(messages).map((item) =>
    item.kind === "message"
      ? item.message.id
      : `${item.key}(${item.messages.map(({ id }) => id).join(" ")})${item.marker ? "." : ""}`,
  );

describe("a call's messages stand together", () => {
  test.each<[string, LoadedMessage[], string[]]>([
    ["none without a call", [message("1"), message("2")], ["1", "2"]],
    [
      "replies of the runs that were spoken to",
      [spoken("1", "a", "run"), message("2", { runId: "run" }), message("3", { runId: "other" })],
      ["call:a(1 2)", "3"],
    ],
    [
      "a reply after another message stands alone",
      [spoken("1", "a", "run"), message("2"), message("3", { runId: "run" })],
      ["call:a(1)", "2", "3"],
    ],
    ["two calls", [spoken("1", "a"), spoken("2", "b")], ["call:a(1)", "call:b(2)"]],
    [
      "the same call after its end",
      [spoken("1", "a"), ended("2", { callId: "a" }), spoken("3", "a")],
      ["call:a(1 2).", "call:a:2(3)"],
    ],
    ["an end without its call", [ended("1", { callId: "a" }), ended("2")], ["call:a(1).", "2"]],
    [
      "the run that rang isn't part of it",
      [message("1", { callId: "a", runId: "r", blocks: [ringing] }), message("2", { runId: "r" })],
      ["call:a(1)", "2"],
    ],
  ])("%s", (_name, messages, expected) => expect(outline(messages)).toEqual(expected));

  test("also when only its end is loaded", () => {
    const messages = [
      message("typed", at(5)),
      message("1", at(20)),
      spoken("2", "a"),
      ended("3", { callId: "a", ...at(70) }, 60),
    ];
    // The end at 70 s less 60 s puts the beginning at 10 s: the message of 20 s joins the chat,
    // the one of 5 s doesn't. Without the end, that beginning is unknown and "1" stays outside.
    expect(outline(messages)).toEqual(["typed", "call:a(1 2 3)."]);
    expect(outline(messages.slice(0, -1))).toEqual(["typed", "1", "call:a(2)"]);
  });

  test("and stay the same item until one is added", () => {
    const messages = [message("0"), spoken("1", "a", "run")];
    const reply = message("progress:run", { runId: "run" });
    const [first, chat] = groupVoiceChats(messages);
    // A new array of the same message objects: items are remembered by message, not by list.
    const again = groupVoiceChats([...messages]);
    expect([again[0] === first, again[1] === chat]).toEqual([true, true]);
    const grown = groupVoiceChats([...messages, reply]);
    expect([grown[0] === first, grown[1] === chat]).toEqual([true, false]);
  });
});

test("the reply to be spoken next is the last one with words of a call that still runs", () => {
  const call = [spoken("1", "a", "run"), message("2", { runId: "run" })];
  expect(latestSpokenCallReply(call, "a")?.id).toBe("2");
  const [turn, reply] = call;
  // The message in between would close the chat in the thread, but here the messages of other runs
  // are filtered out before the grouping.
  expect(latestSpokenCallReply([turn!, message("other"), reply!], "a")?.id).toBe("2");
  expect(latestSpokenCallReply(call, "b")).toBeUndefined();
  expect(latestSpokenCallReply(call.slice(0, 1), "a")).toBeUndefined();
  expect(latestSpokenCallReply([...call, ended("3", { callId: "a" })], "a")).toBeUndefined();
  const file: MessageBlock = { kind: "file", artifactId: "", mimeType: "", name: "Plan", size: 9 };
  const withFile = [...call, message("3", { runId: "run", blocks: [file] })];
  // A file has no words to speak, so the reply before it is still the latest.
  expect(latestSpokenCallReply(withFile, "a")?.id).toBe("2");
});

function chatOf(messages: LoadedMessage[]): VoiceChatItem {
  const [chat] = groupVoiceChats(messages);
  if (chat?.kind !== "voiceChat") throw new Error("These messages are no voice chat.");
  return chat;
}

const saying = (text: string) => [
  spoken("1", "a", "run"),
  message("2", { runId: "run", blocks: [{ kind: "text", text }] }),
];

// The limit is 120 with the ellipsis, so 121 letters keep 119. With 118 letters and two emoji, a
// cut at 119 would split a surrogate pair and therefore falls back to 118. The dot inside "v1.2"
// ends no sentence, as no space follows it.
test.each<[string, LoadedMessage[], string]>([
  ["its title", [...saying("Hi."), ended("3", { callId: "a" })], "Plans"],
  ["the first sentence said", saying(" See **v1.2**. Then go on. "), "See v1.2."],
  ["a long one whole", saying("x".repeat(120)), "x".repeat(120)],
  ["a longer one cut", saying("x".repeat(121)), `${"x".repeat(119)}…`],
  ["never within a character", saying(`${"x".repeat(118)}😀😀`), `${"x".repeat(118)}…`],
  [
    "why the bot has rung",
    [message("1", { callId: "a", blocks: [ringing] })],
    "Your train is late.",
  ],
])("a call is summed up by %s", (_name, messages, expected) =>
  expect(voiceChatSummary(chatOf(messages))).toBe(expected),
);

test("a call's length is what the server says, else the time between its messages", () => {
  const times = ["2026-03-02T10:00:00.000Z", "2026-03-02T10:01:29.900Z"].map((createdAt) =>
    message(createdAt, { createdAt, callId: "a" }),
  );
  // In turn: the marker's 75, the ring's 42, 89.9 seconds between the messages rounded down, and 0
  // where dates are missing.
  const lengths = [
    [...times, ended("3", { callId: "a" }, 75)],
    [message("1", { callId: "a", blocks: [ringing] }), ...times],
    times,
    [spoken("1", "a")],
  ];
  expect(lengths.map((messages) => voiceChatDuration(chatOf(messages)))).toEqual([75, 42, 89, 0]);
});
