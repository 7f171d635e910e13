/*
 * Tests the maintenance menu through what it offers, asks and sends. `show` renders it over a
 * faked network and returns the sent requests, the `onChanged` spy and a way to change the status;
 * `entries` and `choose` then read and press the menu's entries as plain buttons. The questions
 * are answered through the shared alert mock.
 */
import { fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { saveApiBase } from "#client/account/server-change.ts";
import type { ComputerStatus } from "#contract/computers/computer.ts";
import type { MenuProps } from "#platform/controls/menu.tsx";
import { alerts, answerAlert } from "#tests/alerts.ts";
import { answerRequests, json } from "#tests/network.ts";
import { ComputerMaintenanceActions } from "./maintenance-actions.tsx";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));
// An entry with an explanation arrives wrapped in a parent that carries the explanation as its
// title. Flattening to the subactions leaves one button per real entry, and a press reports its id
// in the shape of the native event.
vi.mock("#platform/controls/menu.tsx", () => ({
  MenuView: ({ actions, onPressAction }: MenuProps) =>
    actions
      .flatMap((action) => action.subactions ?? action)
      .map(({ id = "", title, attributes }) => (
        <button
          key={id}
          disabled={attributes?.disabled}
          onClick={() => onPressAction({ nativeEvent: { event: id } })}
        >
          {title}
        </button>
      )),
}));

beforeEach(() => saveApiBase("https://a.test"));
afterEach(() => vi.unstubAllGlobals());

const running: ComputerStatus = {
  botId: "bot",
  mode: "team",
  kind: "fake",
  state: "running",
  controlHolder: "none",
  controlBotId: null,
  takeoverRequested: false,
  screenAvailable: true,
  screenWidth: 1280,
  screenHeight: 800,
  homeRevision: null,
  busyBotName: null,
  takeoverPausesRun: true,
  canUpdate: false,
  terminalAvailable: false,
};

/**
 * `become` rerenders the same mounted component, so a question that is open stays open. Its
 * changes are laid over `running` and not over the previous change.
 */
function show() {
  const sent = answerRequests(() => json(running));
  const onChanged = vi.fn(async () => {});
  const menu = (changes?: Partial<ComputerStatus>) => (
    <ComputerMaintenanceActions
      botId="bot"
      computer={{ ...running, ...changes }}
      onChanged={onChanged}
    />
  );
  const { rerender } = render(menu());
  return { sent, onChanged, become: (changes: Partial<ComputerStatus>) => rerender(menu(changes)) };
}
const entries = () => screen.getAllByRole("button").map(({ textContent }) => textContent);
const choose = (name: string) => fireEvent.click(screen.getByRole("button", { name }));

test("a reset waits for its answer, and then for the new status", async () => {
  const { sent, onChanged, become } = show();
  expect(entries()).toEqual(["Stop computer", "Recover computer", "Reset computer"]);
  choose("Reset computer");
  // Cancelling must send nothing: the single request expected below belongs to the second try.
  await answerAlert("Reset computer?", "Cancel");
  choose("Reset computer");
  await answerAlert("Reset computer?", "Reset");
  await waitFor(() => expect(onChanged).toHaveBeenCalledOnce());
  expect(sent).toMatchObject([{ path: "/rpc/computer/reset", body: { json: { botId: "bot" } } }]);

  // Stop is offered only while the state is "running", and update only when `canUpdate` is set, so
  // one entry goes and another comes.
  become({ state: "stopped", canUpdate: true });
  expect(entries()).toEqual(["Recover computer", "Reset computer", "Update computer"]);
});

test("another bot's work isn't reset, even if it began while the question stood open", async () => {
  const { sent, onChanged, become } = show();
  choose("Reset computer");
  // The question has to be open before the status changes, or the check that follows the answer
  // would not be what is tested.
  await waitFor(() => expect(alerts).toHaveLength(1));
  become({ busyBotName: "Grace" });
  for (const entry of screen.getAllByRole("button")) expect(entry).toHaveProperty("disabled", true);
  await answerAlert("Reset computer?", "Reset");

  // Stopping asks no question, so it gives the test something to wait for. A reset that had been
  // sent after all would stand before it in the list.
  become({ busyBotName: null });
  choose("Stop computer");
  await waitFor(() => expect(onChanged).toHaveBeenCalledOnce());
  expect(sent.map(({ path }) => path)).toEqual(["/rpc/computer/stop"]);
});
