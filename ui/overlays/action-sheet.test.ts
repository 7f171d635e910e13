/*
 * Checks both ways of asking: pages of alerts while no host is mounted, and the sheet's rule that
 * a chosen action runs only after its own sheet has left. Alerts are collected in an array instead
 * of being shown.
 */
import { expect, test, vi } from "vitest";
import type { AlertButton } from "#platform/controls/alert.tsx";
import {
  dismissMessageActionSheet,
  getMessageActionSheet,
  type MessageActionSheetRequest,
  mountMessageActionSheetHost,
  presentMessageActionSheet,
  selectMessageActionSheet,
  showMessageActionSheet,
} from "./action-sheet.ts";

/**
 * Vitest lifts `vi.mock` above the imports, so the array its factory refers to is lifted too.
 */
const alerts = vi.hoisted(() => [] as AlertButton[][]);
vi.mock("#platform/controls/alert.tsx", () => ({
  showAlert: (_title: string, _message: unknown, buttons: AlertButton[]) => alerts.push(buttons),
}));

const actions = (count: number, onPress = () => {}) =>
  Array.from({ length: count }, (_, index) => ({ text: String(index + 1), onPress }));

// Six actions give 1 and 2 with "More", then the four left over give 3 and 4 with "More", then 5
// and 6 leave room for "Cancel". Exactly three fill an alert, which then has no "Cancel".
test.each([
  [1, ["1 Cancel"]],
  [3, ["1 2 3"]],
  [4, ["1 2 More", "3 4 Cancel"]],
  [5, ["1 2 More", "3 4 5"]],
  [6, ["1 2 More", "3 4 More", "5 6 Cancel"]],
])("without a host, %d actions become alerts of three buttons", (count, expected) => {
  alerts.length = 0;
  presentMessageActionSheet({
    actions: actions(count),
    cancel: "Cancel",
    more: "More",
    colorScheme: "dark",
  });
  // Pressing "More" pushes the next page while the loop runs, and the loop goes on to visit it.
  for (const page of alerts) page.find(({ text }) => text === "More")?.onPress?.();
  expect(alerts.map((buttons) => buttons.map(({ text }) => text).join(" "))).toEqual(expected);
});

/**
 * The host has to be mounted first, or the request is refused. Both actions share one spy, so it
 * counts a run of either.
 */
function open() {
  const run = vi.fn<() => void>();
  const request: MessageActionSheetRequest = { actions: actions(2, run), colorScheme: "dark" };
  const unmount = mountMessageActionSheetHost();
  showMessageActionSheet(request);
  return { run, request, unmount };
}

test("an action runs once, after the sheet has gone", async () => {
  const { run, request, unmount } = open();
  const hide = async () => expect(run).not.toHaveBeenCalled();
  // The first call marks the sheet as busy before it awaits `hide`, so the second returns without
  // calling it.
  await Promise.all([
    selectMessageActionSheet(request, 0, hide),
    selectMessageActionSheet(request, 1, hide),
  ]);
  expect(run).toHaveBeenCalledOnce();
  expect(getMessageActionSheet()).toBeNull();
  unmount();
});

test.each([
  ["dismissed", dismissMessageActionSheet],
  ["replaced", () => void open()],
  [
    "can't leave",
    () => {
      throw new Error("no animation");
    },
  ],
])("nothing runs when the sheet is %s while it leaves", async (_case, meanwhile) => {
  const { run, request, unmount } = open();
  // The async wrapper turns the throw of the last case into a rejected `hide`, which closes the
  // sheet without running the action.
  await selectMessageActionSheet(request, 0, async () => meanwhile(request));
  expect(run).not.toHaveBeenCalled();
  expect(getMessageActionSheet()).not.toBe(request);
  unmount();
});
