/*
 * Checks that a refused message ignores a click, that the context menu event brings up its
 * options, and that Delete hands back the very entry the bubble was given.
 */
import { fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import type { UnsentSend } from "#client/outbox/unsent-send.ts";
import { AlertHost } from "#platform/controls/alert.tsx";
import { FailedSendBubble } from "./failed-send-bubble.tsx";

const payload = { displayText: "hi", attachments: [] };

test("a refused message can be deleted with the right mouse button or the menu key", async () => {
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- what the bubble shows of it
  const attempt = { payload, state: "refused", error: "Too rude" } as unknown as UnsentSend;
  const onDelete = vi.fn<(entry: UnsentSend) => void>();
  // The options appear in the `AlertHost` and not in the bubble, so both have to be rendered.
  render(
    <>
      <FailedSendBubble attempt={attempt} onRetry={() => {}} onDelete={onDelete} />
      <AlertHost colorScheme="dark" okLabel="OK" />
    </>,
  );
  const bubble = screen.getByRole("button", { name: "hi. Not sent" });
  fireEvent.click(bubble);
  expect(screen.queryByRole("alertdialog")).toBeNull();
  // `fireEvent` returns false when a handler has called `preventDefault`.
  expect(fireEvent.contextMenu(bubble)).toBe(false); // in place of the browser's own menu
  fireEvent.click(await screen.findByRole("button", { name: "Delete" }));
  expect(onDelete).toHaveBeenCalledWith(attempt);
});
