/*
 * Draws messages through the shared fixture and checks what can be read, tapped and reported back.
 * The tests look things up by role and text, as a person or a screen reader would find them.
 * Counts of a text add up over all messages shown so far in the same test. The approval test runs
 * on a fake clock, because taps are ignored for a while after an earlier tap, even across cards.
 */
import { act, cleanup, fireEvent, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { AnswerMessage } from "../types.ts";
import { show } from "./bubble.fixture.tsx";

// It starts the app's development tools, which need a bundler.
vi.mock("expo-image", () => ({ Image: "img" }));
vi.mock("expo-router", () => import("#tests/router.ts"));

test("a question takes an answer, and keeps it when it was not delivered", async () => {
  // The rejection stands for an answer that never got through, which should raise an alert and
  // leave the field as it was.
  const onAnswer = vi.fn<AnswerMessage>(() => Promise.reject(new Error("offline")));
  const message = show([{ kind: "ask", text: "Which \\*file\\*?" }], { onAnswer });
  expect(screen.queryByText("Which *file*?")).toBeTruthy();
  const field = screen.getByRole<HTMLInputElement>("textbox", { name: "Answer" });
  const button = screen.getByRole("button", { name: "Send answer" });

  // Spaces alone are no answer, so the callback stays untouched.
  fireEvent.change(field, { target: { value: "  " } });
  fireEvent.click(button);
  expect(onAnswer).not.toHaveBeenCalled();

  fireEvent.change(field, { target: { value: " plan.md " } });
  fireEvent.click(button);
  // The answer goes out trimmed, while the field further down still holds the spaces as typed.
  // Only the first two arguments are compared, as a question passes its fields as well.
  expect(onAnswer.mock.calls[0]?.slice(0, 2)).toEqual([message, "plan.md"]);
  await screen.findByRole("alert");
  expect(field.value).toBe(" plan.md ");
});

const approval: MessageBlock = {
  kind: "ask",
  text: "Run on your computer?",
  approvalEffectId: "effect",
  actions: [
    { id: "allow", label: "Yes" },
    { id: "deny", label: "No" },
  ],
};

/**
 * Timers run inside act, so React has applied their updates before the next check.
 */
const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms));

/**
 * Imitates a finger or a mouse: the pointer goes down first, and the click has a detail of 1,
 * where a click from the keyboard has 0.
 */
function tap(name: string) {
  const button = screen.getByRole("button", { name });
  fireEvent.pointerDown(button);
  fireEvent.click(button, { detail: 1 });
}

test("an approval is answered once, and the next one only after a pause", () => {
  vi.useFakeTimers();
  wait(1e6); // since the cards of other tests
  // A promise that never settles keeps the card at "Sending…".
  const onAnswer = vi.fn<AnswerMessage>(() => new Promise(() => {}));
  const message = show([approval, { kind: "text", text: "unseen" }], { onAnswer });
  wait(700);
  tap("Allow once");
  tap("Deny");
  // The second tap, on the other button, is dropped. The message is the whole one, with the text
  // block that the card leaves out.
  expect(onAnswer.mock.calls).toEqual([[message, "allow"]]);
  expect(screen.queryByText("Sending…")).toBeTruthy();
  expect(screen.queryByText("unseen")).toBeNull();

  // On a slow network the next question may come before the reply, under a finger that taps on.
  cleanup();
  show([approval], { onAnswer });
  // Taps at 0, 350, 700, 1050 and 1400 ms all come to nothing, though well over 700 ms pass in
  // total. Each ignored tap therefore has to start the pause anew.
  for (let taps = 0; taps < 5; taps++) {
    tap("Allow once");
    wait(350);
  }
  expect(onAnswer).toHaveBeenCalledTimes(1);
  // Together with the last 350 ms of the loop this makes 700 ms without a tap, and the next one
  // counts.
  wait(350);
  tap("Allow once");
  expect(onAnswer).toHaveBeenCalledTimes(2);
  cleanup();
  // Lets the pause after the last tap run out while the clock is still the fake one.
  wait(700);
  vi.useRealTimers();
});

test("files of another client, which have no name, are shown by their kind", () => {
  // JSON.parse returns any, which lets a file without a name past the type check.
  const file = JSON.parse('{ "kind": "file", "artifactId": "a" }');
  show([file, { ...file, kind: "image" }]);
  expect(screen.queryByText("📎 File")).toBeTruthy();
  expect(screen.queryByText("🖼 Image")).toBeTruthy();
});

test("a question that is answered or lapsed takes no answer", () => {
  show([{ ...approval, status: "answered", answer: "allow" }]);
  expect(screen.queryByText("Allowed once")).toBeTruthy();
  const open: MessageBlock = { kind: "ask", text: "Which file?" };
  // An approval, an open question and one that asks for a secret: three cards, so three notes.
  for (const lapsed of [approval, open, { ...open, input: "secret" as const }]) {
    show([lapsed], { canAnswer: false });
  }
  expect(screen.queryAllByText("No longer active")).toHaveLength(3);
  // While it is unknown whether an answer is possible, a card shows neither a button nor the note,
  // so the count stays at three.
  for (const unsure of [approval, open]) show([unsure], { canAnswer: undefined });
  expect(screen.queryAllByText("No longer active")).toHaveLength(3);
  expect(screen.queryAllByRole("button")).toEqual([]);
});

test("cards tell a screen reader whose they are", () => {
  const app = { provider: "mail", name: "Mail", description: "", logo: null } as const;
  show([{ kind: "ask", text: "Which file?" }]);
  show([approval]);
  show([{ kind: "choice", question: "Which file?", options: [] }]);
  show([{ kind: "app_connect", status: "pending", ...app }]);
  expect(screen.queryAllByText("Ada")).toHaveLength(4);
});

test("a tool server that waits for approval shows beside a text, and always with its bot", () => {
  const server = { kind: "mcp_approval", name: "Files", serverId: "s" } as const;
  const state = { transport: "sse", endpoint: null, needsOAuth: false, status: "pending" } as const;
  const steps: MessageBlock = { kind: "steps", steps: [] };
  show([
    { kind: "text", text: "May I?" },
    { ...server, ...state },
  ]);
  show([steps, { ...server, ...state }]);
  expect(screen.queryAllByText("Connect MCP server Files")).toHaveLength(2);
  expect(screen.queryAllByText("Ada")).toHaveLength(2);

  show([steps]);
  expect(screen.queryAllByText("Ada")).toHaveLength(2); // no name without anything that it said
});

test("a bot that the user mentions opens from its name", () => {
  const onOpenBot = vi.fn<(botId: string, name: string) => void>();
  const blocks = [{ kind: "text" as const, text: "Hi @ada, read **this**" }];
  show(blocks, { message: { id: "m", role: "user", blocks }, onOpenBot });
  fireEvent.click(screen.getByRole("link"));
  expect(onOpenBot.mock.calls).toEqual([["ada", "ada"]]);
  // The link must also work from a keyboard, where Enter stands in for the tap.
  fireEvent.keyDown(screen.getByRole("link"), { key: "Enter" });
  expect(onOpenBot).toHaveBeenCalledTimes(2);
  // The asterisks survive, since a user's text is not read as markdown.
  expect(document.body.textContent).toContain("**this**");
});
