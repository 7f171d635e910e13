/*
 * Covers how replies are labelled, how reactions are counted, how the traffic between bots is
 * folded and how new bots are announced. Small builders make the messages, and most cases compare
 * the ids that stay visible, joined into one string, so order and omissions are checked at once.
 * The bot messages share one thread that is folded with different options.
 */
import { describe, expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { ReplyPreviewSchema } from "#contract/messages/message.ts";
import { projectBotMentions, shouldShowBotSenderName } from "./bot-mentions.ts";
import type { LoadedMessage } from "./loaded-thread.ts";
import { expandPeerReplies, foldPeerReplies, jumpTargetId } from "./peer-replies.ts";
import { projectMessageReactions } from "./reactions.ts";
import { isReplyPreview, previewMessageText, replyLabel, replyMetadata } from "./replies.ts";

const labels = { photo: "Photo", attachment: "Attachment", message: "Message" };
const text = (words: string): MessageBlock => ({ kind: "text", text: words });
const ids = (messages: LoadedMessage[]) => messages.map(({ id }) => id).join(" ");

function message(
  id: string,
  blocks: MessageBlock[],
  fields: Partial<LoadedMessage> = {},
): LoadedMessage {
  // Fields are spread last, so a case can override the role or the bot. By default all messages
  // come from the same bot "b", which matters where speakers are told apart.
  return { id, role: "bot", botId: "b", blocks, ...fields };
}

describe("replies", () => {
  test("an update changes only the fields that it carries", () => {
    const preview = { role: "bot" as const, text: "Hi" };
    const before = { replyToMessageId: "m", replyQuote: "Hi", replyPreview: preview };
    // A preview without text is malformed and counts as left out, so the earlier one stays. The
    // null in the next case is a real value and replaces it.
    expect(replyMetadata({ replyPreview: { role: "bot" } }, before)).toEqual(before);
    expect(replyMetadata({ replyQuote: "Ho", replyPreview: null }, before)).toEqual({
      replyToMessageId: "m",
      replyQuote: "Ho",
      replyPreview: null,
    });
  });

  test("previews are told apart as the contract does", () => {
    const attachment = { kind: "image", artifactId: "a", mimeType: "image/png", name: "cat" };
    const previews = [
      { role: "bot", text: "" },
      { role: "user", text: "x", botId: "b", attachment },
      { role: "owner", text: "x" },
      { role: "bot", text: "x", botId: "" },
      { role: "bot", text: "x", attachment: { ...attachment, kind: "audio" } },
      { role: "bot", text: "x", attachment: null },
      [],
      "x",
    ];
    // The verdicts come from the contract's schema itself, so the hand-written check fails here as
    // soon as the two disagree on a sample. Among them are an empty text, which is allowed, and an
    // empty botId or a null attachment, which aren't.
    expect(previews.map(isReplyPreview)).toEqual(
      previews.map((preview) => ReplyPreviewSchema.safeParse(preview).success),
    );
  });

  test("read as one line", () => {
    const image = { kind: "image", artifactId: "a", mimeType: "", name: "cat.png" } as const;
    const file = { ...image, kind: "file", name: "" } as const;
    // The quote merely names the image and there is no text, so the label takes over. In the next
    // line the quote is real and wins over the text, with its line break collapsed to one space.
    expect(replyLabel("[image: cat.png]", "", image, labels)).toBe("Photo");
    expect(replyLabel("a\n b", "text", image, labels)).toBe("a b");
    expect(replyLabel(undefined, "first\r\nsecond", image, labels)).toBe("first");
    // The file's name is empty, so the general label stands in for it.
    expect(replyLabel(undefined, undefined, file, labels)).toBe("Attachment");
    expect(previewMessageText(message("m", [text("**Bold**")]), labels)).toBe("Bold");
    // Only a bot's text is read as Markdown; a user's asterisks stay as typed.
    expect(previewMessageText(message("m", [text("**B**")], { role: "user" }), labels)).toBe(
      "**B**",
    );
    expect(previewMessageText(message("m", [image]), labels)).toBe("Photo");
    expect(previewMessageText(message("m", []), labels)).toBe("Message");
  });
});

const react = (id: string, replyToMessageId: string, emoji = "👍") =>
  message(id, [text(emoji)], { role: "user", replyToMessageId });

describe("reactions", () => {
  test("are counted under their messages, others stay messages", () => {
    // Only "one", "two" and "three" count. "words" is more than an emoji, "lost" answers a message
    // that isn't in the list, "chained" answers a reaction and "itself" its own id.
    const messages = [
      message("m", [text("Hi")]),
      react("one", "m"),
      react("two", "m"),
      react("three", "m", "🎉"),
      react("words", "m", "👍 yes"),
      react("lost", "elsewhere"),
      react("chained", "one"),
      react("itself", "itself"),
    ];
    const { visibleMessages, reactions } = projectMessageReactions(messages);
    expect(ids(visibleMessages)).toBe("m words lost chained itself");
    expect([...(reactions.get("m") ?? [])]).toEqual([
      ["👍", 2],
      ["🎉", 1],
    ]);
  });
});

const names = (isGroup: boolean, ...speakerBotIds: (string | undefined)[]) =>
  shouldShowBotSenderName({ isGroup, speakerBotIds });

describe("bots among each other", () => {
  // Without an intent or a reply target, such a receipt counts as a request for work. Passing
  // replyToMessageId turns it into an answer.
  const received = (id: string, runId: string, fields: Partial<LoadedMessage> = {}) =>
    message(
      id,
      [{ kind: "bot_message_received", fromBotId: "c", fromBotName: "C", text: "Please" }],
      { runId, ...fields },
    );
  const sent = message("sent", [
    { kind: "bot_message_sent", toBotId: "c", toBotName: "C", text: "Please" },
  ]);
  // Run "work" starts with a request from another bot, run "reply" with an answer to "sent", and
  // "own" has no receipt. "tickets" is an ordinary run unless the options name it as a background
  // run.
  const messages = [
    message("own", [text("Mine")], { runId: "own" }),
    received("request", "work"),
    message("step", [{ kind: "steps", steps: [] }], { runId: "work" }),
    message("result", [text("Done")], { runId: "work" }),
    message("thanks", [text("👍")], { role: "user", replyToMessageId: "result" }),
    message("question", [{ kind: "ask", text: "Sure?" }], { runId: "work" }),
    sent,
    received("answer", "reply", { replyToMessageId: "sent" }),
    message("told", [text("They say yes")], { runId: "reply" }),
    message("quiet", [text("Tickets")], { runId: "tickets" }),
  ];
  const options = { includePeerReceipts: true, backgroundRunIds: ["tickets"] };

  test("their work is folded under the request, and opens there", () => {
    const fold = foldPeerReplies(messages, options);
    // "result" goes under the request, and "thanks" follows it as a reaction to a folded message.
    // "question" stays out because it needs the user, and "told" because its run began with an
    // answer.
    expect(ids(fold.messages)).toBe("own request question sent told");
    // "step" is missing even when expanded: it has no content to read, so it is hidden and not
    // folded. "quiet" is hidden as background work.
    expect(ids(expandPeerReplies(fold, new Set(["request"])))).toBe(
      "own request result thanks question sent told",
    );
    // "answer" is merged into "sent", so a jump to it lands there. An id that isn't merged leads
    // to itself.
    expect([jumpTargetId(fold, "answer"), jumpTargetId(fold, "own")]).toEqual(["sent", "own"]);
  });

  test("without receipts only words and questions are left", () => {
    // No markers exist here, so "result" and its reaction stay in the list themselves. "quiet"
    // shows up because no background runs are given.
    expect(ids(foldPeerReplies(messages).messages)).toBe("own result thanks question told quiet");
    // Now "result" is dropped as delegated text, while "told" stays as the outcome of an answer.
    // "thanks" stays too, since its target was hidden and not folded.
    const told = foldPeerReplies(messages, { includeDelegatedReplyText: false });
    expect(ids(told.messages)).toBe("own thanks question told quiet");
  });

  test("a thread without them stays the same list", () => {
    const plain = [message("own", [text("Mine")], { runId: "own" })];
    const fold = foldPeerReplies(plain, { includePeerReceipts: true });
    // Compared by identity, not by content: a new array with the same messages would fail.
    expect(expandPeerReplies(fold, new Set())).toBe(plain);
  });

  test("new bots are presented by the next words of their maker", () => {
    const born = { kind: "child_bot", botId: "d", name: "D", status: "created" } as const;
    const born2 = { ...born, botId: "e" };
    const announced = [
      message("new", [born]),
      message("newer", [born2]),
      message("steps", [{ kind: "steps", steps: [] }]),
      message("words", [text("Meet them")]),
      message("late", [born]),
      message("other", [text("Hi")], { botId: "c" }),
    ];
    const { visibleMessages, mentions, foldedInto } = projectBotMentions(announced);
    // Both announcements wait past "steps" for the first words of bot "b". "late" comes after
    // those words, and the text that follows it is from bot "c", so it stays a message.
    expect(ids(visibleMessages)).toBe("steps words late other");
    expect(mentions.get("words")).toEqual([born, born2]);
    expect(foldedInto.get("newer")).toBe("words");
  });

  test("names are shown once several may speak", () => {
    // An unknown speaker doesn't count as a second one, and neither does a repeated id.
    expect([names(true), names(false, "a", undefined, "a"), names(false, "a", "b")]).toEqual([
      true,
      false,
      true,
    ]);
  });
});
