/*
 * Runs both delete questions in the real alert host with only `fetch` replaced, so that a press
 * goes from the dialog through the RPC client to a recorded request. Each test sets the answer's
 * status first and renders the host before it asks, since the question appears there. How often
 * `onDeleted` was called then tells success from failure.
 */
import { act, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { AlertHost } from "#platform/controls/alert.tsx";
import { confirmDeleteBot, confirmDeleteGroup } from "./delete-chat.ts";

afterEach(() => vi.unstubAllGlobals());

let sent: unknown[];

function answerWith(status: number) {
  sent = [];
  // Keeps the path and the parsed body of each request, so that a test can compare them without
  // the server's address.
  vi.stubGlobal("fetch", async (address: string, { body }: { body: string }) => {
    sent.push([new URL(address).pathname, JSON.parse(body)]);
    return Response.json(
      { json: status === 200 ? { ok: true } : { message: "In use" } },
      { status },
    );
  });
}

const press = (name: string) => fireEvent.click(screen.getByRole("button", { name }));
const bot = { id: "b1", name: "Ada" };

test("a bot goes with its memories only when that is chosen", async () => {
  answerWith(200);
  render(<AlertHost colorScheme="dark" okLabel="OK" />);
  const onDeleted = vi.fn<() => void>();
  act(() => confirmDeleteBot(bot, onDeleted));
  await screen.findByRole("alertdialog", { name: "Delete Ada?" });
  press("Keep memories");
  // The callback comes after the answer, so waiting for it ends the first deletion before the
  // second question is asked.
  await waitFor(() => expect(onDeleted).toHaveBeenCalledOnce());
  act(() => confirmDeleteBot(bot, onDeleted));
  await screen.findByRole("alertdialog");
  press("Delete memories too");
  await waitFor(() => expect(onDeleted).toHaveBeenCalledTimes(2));
  expect(sent).toEqual([
    ["/rpc/bots/remove", { json: { botId: "b1", deleteMemories: false } }],
    ["/rpc/bots/remove", { json: { botId: "b1", deleteMemories: true } }],
  ]);
});

test("a failure is told", async () => {
  answerWith(409);
  render(<AlertHost colorScheme="dark" okLabel="OK" />);
  const onDeleted = vi.fn<() => void>();
  act(() => confirmDeleteBot(bot, onDeleted));
  await screen.findByRole("alertdialog");
  press("Keep memories");
  await screen.findByRole("alertdialog", { name: "Could not delete bot" });
  press("OK");
  // Asked only once the bot's failure has been dismissed, so that one alert is open at a time.
  act(() => confirmDeleteGroup({ id: "g1", name: "Team" }, onDeleted));
  await screen.findByRole("alertdialog", { name: "Delete Team?" });
  press("Delete");
  await screen.findByRole("alertdialog", { name: "Could not delete group" });
  expect(screen.getByText("In use")).toBeDefined();
  // Covers both refusals, the bot's and the group's.
  expect(onDeleted).not.toHaveBeenCalled();
});
