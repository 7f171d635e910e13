import { act, cleanup, fireEvent, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { AnswerMessage } from "../types.ts";
import { show } from "./bubble.fixture.tsx";

// It starts the app's development tools, which need a bundler.
vi.mock("expo-image", () => ({ Image: "img" }));
vi.mock("expo-router", () => import("#tests/router.ts"));

test("a question takes an answer, and keeps it when it was not delivered", async () => {
  const onAnswer = vi.fn<AnswerMessage>(() => Promise.reject(new Error("offline")));
  const message = show([{ kind: "ask", text: "Which \\*file\\*?" }], { onAnswer });
  expect(screen.queryByText("Which *file*?")).toBeTruthy();
  const field = screen.getByRole<HTMLInputElement>("textbox", { name: "Answer" });
  const button = screen.getByRole("button", { name: "Send answer" });

  fireEvent.change(field, { target: { value: "  " } });
  fireEvent.click(button);
  expect(onAnswer).not.toHaveBeenCalled();

  fireEvent.change(field, { target: { value: " plan.md " } });
  fireEvent.click(button);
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

test("an approval is answered once, and the next one not by a press that was meant for it", async () => {
  vi.useFakeTimers();
  vi.advanceTimersByTime(1e6); // since the answers of other tests
  const delivery = Promise.withResolvers<void>();
  const onAnswer = vi.fn<AnswerMessage>(() => delivery.promise);
  const message = show([approval, { kind: "text", text: "unseen" }], { onAnswer });
  fireEvent.click(screen.getByRole("button", { name: "Allow once" }));
  fireEvent.click(screen.getByRole("button", { name: "Deny" }));
  expect(onAnswer.mock.calls).toEqual([[message, "allow"]]);
  expect(screen.queryByText("Sending…")).toBeTruthy();
  expect(screen.queryByText("unseen")).toBeNull();

  function answersTo(next: MessageBlock, name: string) {
    cleanup();
    show([next], { onAnswer, canDismiss: true });
    onAnswer.mockClear();
    fireEvent.click(screen.getByRole("button", { name }));
    return onAnswer.mock.calls.length;
  }
  vi.advanceTimersByTime(5000); // on a slow network the next question may come before the reply
  expect(answersTo({ kind: "ask", text: "Code?", input: "secret" }, "Dismiss")).toBe(0);
  expect(answersTo(approval, "Allow once")).toBe(0);
  await act(async () => delivery.resolve());
  act(() => void vi.advanceTimersByTime(700));
  fireEvent.click(screen.getByRole("button", { name: "Allow once" }));
  expect(onAnswer).toHaveBeenCalledTimes(1);

  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect(answersTo(approval, "Allow once")).toBe(1);
  vi.useRealTimers();
});

test("files of another client, which have no name, are shown by their kind", () => {
  const file = JSON.parse('{ "kind": "file", "artifactId": "a" }');
  show([file, { ...file, kind: "image" }]);
  expect(screen.queryByText("📎 File")).toBeTruthy();
  expect(screen.queryByText("🖼 Image")).toBeTruthy();
});

test("a question that is answered or lapsed takes no answer", () => {
  show([{ ...approval, status: "answered", answer: "allow" }]);
  expect(screen.queryByText("Allowed once")).toBeTruthy();
  const open: MessageBlock = { kind: "ask", text: "Which file?" };
  for (const lapsed of [approval, open, { ...open, input: "secret" as const }]) {
    show([lapsed], { canAnswer: false });
  }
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
  fireEvent.keyDown(screen.getByRole("link"), { key: "Enter" });
  expect(onOpenBot).toHaveBeenCalledTimes(2);
  expect(document.body.textContent).toContain("**this**");
});
