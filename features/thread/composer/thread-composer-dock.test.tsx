/*
 * Renders the dock around a plain text field in place of the real composer and looks at it through
 * roles and texts. The helper returns an element rather than rendering it, so a test can render
 * the same tree again with other props and see what survives. The last test checks the padding
 * function by itself.
 */
import { render, screen } from "@testing-library/react";
import { TextInput } from "react-native";
import { KeyboardProvider } from "react-native-keyboard-controller";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { expect, test, vi } from "vitest";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { restingPadding } from "./keyboard-padding.ts";
import { ThreadComposerDock, type ThreadComposerDockProps } from "./thread-composer-dock.tsx";

// Vitest lifts this above the imports, so the dock already gets the router of the tests when it
// loads.
vi.mock("expo-router", () => import("#tests/router.ts"));

/**
 * Written in Markdown on purpose: the preview has to show "Yes" without the asterisks.
 */
const message: LoadedMessage = {
  id: "1",
  role: "bot",
  blocks: [{ kind: "text", text: "**Yes**" }],
};

/**
 * The given props come last and replace the defaults. The field is uncontrolled, so its text lives
 * in the element and would be lost with it.
 */
const dock = (props: Partial<ThreadComposerDockProps> = {}) => (
  <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
    <KeyboardProvider>
      <ThreadComposerDock
        hidden={false}
        fadeStyle={{}}
        replyTarget={null}
        replyAuthor="Ada"
        replyQuote={null}
        onDismissReply={vi.fn()}
        threadTarget={{ botId: "ada" }}
        attachmentNotice={null}
        attachments={[]}
        onRemoveAttachment={vi.fn()}
        {...props}
      >
        <TextInput aria-label="Composer" defaultValue="draft" />
      </ThreadComposerDock>
    </KeyboardProvider>
  </SafeAreaInsetsContext>
);

test("shows what the message answers, and why files were left out", () => {
  const onDismissReply = vi.fn();
  const { rerender } = render(dock({ replyTarget: message, onDismissReply }));
  expect(screen.getByText("Yes")).toBeDefined();
  screen.getByRole("button", { name: "Cancel reply" }).click();
  expect(onDismissReply).toHaveBeenCalledTimes(1);
  // A quote takes the place of the message's own text.
  rerender(dock({ replyTarget: message, replyQuote: "a part" }));
  expect(screen.getByText("a part")).toBeDefined();

  const onRemoveAttachment = vi.fn();
  const attachments = [{ id: "7", name: "plan.pdf" }];
  rerender(dock({ attachmentNotice: "Skipped x", attachments, onRemoveAttachment }));
  expect(screen.getByText("Skipped x")).toBeDefined();
  screen.getByRole("button", { name: "Remove plan.pdf" }).click();
  expect(onRemoveAttachment).toHaveBeenCalledWith("7");
});

test("a thread that can only be read hides the composer and keeps it", () => {
  const { rerender } = render(dock());
  const field = screen.getByRole("textbox", { name: "Composer" });
  rerender(dock({ hidden: true }));
  // Hidden by its style, the field drops out of the queries by role, though it is still mounted.
  expect(screen.queryByRole("textbox", { name: "Composer" })).toBeNull();
  rerender(dock());
  // The very same element must return; a new one would have lost the draft.
  expect(screen.getByRole("textbox", { name: "Composer" })).toBe(field);
});

test("stays clear of the screen's edge", () => {
  // An argument of 0 still gives 24, and 20 gives 32, so the two are not simply added up.
  expect([0, 20].map(restingPadding)).toEqual([24, 32]);
});
