/*
 * Renders the small pieces around the message rows and checks what a reader sees or a screen
 * reader is told: the quoted line of a reply, the card of a call, the time separators and the
 * footer of the working bots. Tests that depend on the passing of time use fake timers and restore
 * the real ones at their end, because the tests after them read the clock too.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import type { VoiceChatItem } from "#features/voice/voice-chats.ts";
import { ReplyLine, type ReplyLineProps } from "../message-row/reply-line.tsx";
import { TimeSeparator } from "../message-row/time-separator.tsx";
import { fromAda, fromUser } from "./rows.fixture.ts";
import { UnsentTime } from "./unsent-time.tsx";
import { VoiceChatCard } from "./voice-chat-card.tsx";
import { ThreadWorkingFooter } from "./working-footer.tsx";

// It starts the app's development tools, which need a bundler.
vi.mock("expo-image", () => ({ Image: "img" }));
vi.mock("expo-router", () => import("#tests/router.ts"));

const photo = { kind: "image", artifactId: "i", mimeType: "image/png", name: "cat.png" } as const;

// Each case gives a name, the props laid over the defaults, and the whole text expected. The quote
// or preview goes before the fallback text, and a preview of null marks a message that is gone,
// even if its quote is at hand.
test.each<[string, Partial<ReplyLineProps>, string]>([
  ["nothing", {}, ""],
  ["what was quoted, on one line", { targetId: "m", quote: "one\n two" }, "Ada: one two"],
  [
    "the photo, not what the app knows besides",
    { targetId: "m", preview: { role: "bot", text: "", attachment: photo }, fallbackText: "old" },
    "Ada: Photo",
  ],
  ["the loaded text", { targetId: "m", fallbackText: "First\nSecond" }, "Ada: First"],
  ["a quote from nowhere", { quote: "one" }, "Original message unavailable"],
  [
    "a message that is gone",
    { targetId: "m", quote: "one", preview: null },
    "Original message unavailable",
  ],
])("a reply shows %s", (_name, props, expected) => {
  const onJump = vi.fn<(id: string) => void>();
  const line = (
    <ReplyLine threadTarget={{ botId: "ada" }} author="Ada" onJump={onJump} {...props} />
  );
  const { container } = render(line);
  expect(container.textContent.replace(/^\p{Co}/u, "")).toBe(expected); // without the icon
  const button = screen.queryByRole("button");
  // The line is a button exactly when it names its author. Without a target, or with the message
  // gone, there is nowhere to jump, and `onJump` must stay uncalled.
  expect(button !== null).toBe(expected.startsWith("Ada: "));
  if (button) fireEvent.click(button);
  expect(onJump.mock.calls).toEqual(button ? [["m"]] : []);
});

// 4505 seconds are 75 minutes and 5 seconds: minutes run on past 60 instead of turning into hours.
test("a call shows its length and opens its transcript", () => {
  const marker = fromAda("end", {
    blocks: [{ kind: "voice_call", title: "Plans", farewell: "Bye", durationSeconds: 4505 }],
  });
  const messages = [fromUser("Hello?"), fromAda("Write **help**"), marker];
  const group: VoiceChatItem = { kind: "voiceChat", key: "call:a", callId: "a", messages, marker };
  render(<VoiceChatCard group={group} />);
  expect(screen.queryByText("75:05")).toBeTruthy();
  expect(screen.queryByText("Plans")).toBeTruthy();
  fireEvent.click(screen.getByRole("button", { name: "Show transcript", expanded: false }));
  // The answer directly follows the question, and its Markdown marks are gone from the text.
  expect(screen.getByText("Hello?").nextSibling?.textContent).toBe("Write help");
  expect(screen.getByRole("button", { name: "Hide transcript", expanded: true })).toBeTruthy();
});

// The dates are built in local time, since the midnight that counts is the reader's. One minute
// after 23:59:30 it is 00:00:30 of the next day, and the heading has to change without new props.
test("a chat that stays open over midnight tells yesterday from today", () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 1, 23, 59, 30) });
  render(<TimeSeparator createdAt={new Date(2026, 4, 1, 21, 46).toISOString()} />);
  expect(screen.getByRole("heading").textContent).toMatch(/^Today /);
  act(() => void vi.advanceTimersByTime(60_000));
  expect(screen.getByRole("heading").textContent).toMatch(/^Yesterday /);
  vi.useRealTimers();
});

const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString();

// The columns are the name, the time of the message before, whether the message is being sent, and
// how many separators are expected. The last two rows differ in cause: one follows too closely,
// the other hasn't been sent.
test.each([
  ["", undefined, true, 1],
  ["20 minutes after the last", minutesAgo(20), true, 1],
  ["right after the last", minutesAgo(0), true, 0],
  ["since an earlier visit", minutesAgo(20), false, 0],
])("an unsent message %s has the time that its copy will have", (_, previous, isSending, times) => {
  const { container } = render(<UnsentTime previous={previous} isSending={isSending} />);
  expect(container.querySelectorAll("[role=heading], h3").length).toBe(times);
});

test("the bots at work take turns, and a screen reader hears how many there are", () => {
  vi.useFakeTimers();
  // Both bots have the same colour, so only the path of the face can tell them apart.
  const bots = ["Ada", "Bo"].map((name) => ({ id: name, name, color: "#9B5CF6" }));
  const { rerender, container } = render(
    <ThreadWorkingFooter bots={bots} label="Working…" atBottom />,
  );
  expect(screen.getByRole("group", { name: "2 agents working" }).textContent).toBe("Working…");
  const face = () => container.querySelector("path")?.getAttribute("d");
  const first = face();
  act(() => void vi.advanceTimersByTime(2000));
  expect(face()).not.toBe(first);

  // A label that belongs to one bot holds the footer on her face: it returns to Ada's at once, and
  // another two seconds bring no turn.
  rerender(<ThreadWorkingFooter bots={bots} label="Reading a file" labelBotId="Ada" atBottom />);
  expect(face()).toBe(first);
  act(() => void vi.advanceTimersByTime(2000));
  expect(face()).toBe(first);

  // A single bot is announced by name instead of by number, and with none left the footer renders
  // no group at all.
  rerender(<ThreadWorkingFooter bots={bots.slice(0, 1)} label="Reading a file" atBottom />);
  expect(screen.getByRole("group", { name: "Ada is working" })).toBeTruthy();
  rerender(<ThreadWorkingFooter bots={[]} label="Working…" atBottom />);
  expect(screen.queryByRole("group")).toBeNull();
  vi.useRealTimers();
});
