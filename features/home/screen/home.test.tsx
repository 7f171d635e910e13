/*
 * Exercises the whole inbox pane against a test service, with a fake router that records each
 * navigation in stack.steps. The tests find rows and buttons by their accessible names, as a
 * screen reader would. Faults make a procedure fail or hold back its answer, which shows what the
 * inbox does in the meantime. Unmounting and opening again stands for a new start of the app, with
 * saved data still in place.
 */
import { act, cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { changePassword } from "#client/account/account.ts";
import { rpc } from "#client/api/rpc.ts";
import { archiveChat } from "#client/chats/chat-operations.ts";
import { saveSessionToken } from "#client/session/session.ts";
import { selectedSpaceId, selectSpace } from "#client/session/space.ts";
import { notifyChatNews } from "#client/stores/chat-news.ts";
import { AlertHost } from "#platform/controls/alert.tsx";
import { secureStore } from "#platform/device/secure-store.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { explicitSignInRoute } from "#ui/frame/sign-in-routes.ts";
import { saveActivityMode } from "../inbox/activity-mode.ts";
import { InboxPane } from "./inbox-pane.tsx";

// Vitest hoists this above the imports, so the pane already gets the fake router when it loads.
vi.mock("expo-router", () => import("#tests/router.ts"));

const service = serviceForEachTest({ upTo: "session" });
const onSelectSpace = vi.fn<(spaceId: string) => void>();

// happy-dom has no popovers.
HTMLElement.prototype.showPopover = () => {};
HTMLElement.prototype.hidePopover = () => {};

// The mock is shared by the whole file, and one test expects that it hasn't been called yet.
beforeEach(() => void onSelectSpace.mockClear());

// Undoes the spy on secureStore.write, which would otherwise make later tests fail to store
// anything.
afterEach(() => void vi.restoreAllMocks());

/**
 * The alert host stands beside the pane because the create choices and the delete confirmation are
 * drawn there, and the tests press their buttons.
 */
const open = () =>
  render(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      <InboxPane onSelectSpace={onSelectSpace} />
      <AlertHost colorScheme="dark" okLabel="OK" />
    </SafeAreaInsetsContext>,
  );
/**
 * A chat row's name goes on after a comma, as in "Milo, Needs input", so the pattern fixes just
 * the beginning. The name goes into the pattern unescaped.
 */
const chat = (name: string) => screen.findByRole("button", { name: new RegExp(`^${name},`) });
/**
 * Looks at once and throws if the heading is missing, whereas press waits for its button to
 * appear.
 */
const heading = (name: string) => screen.getByRole<HTMLButtonElement>("button", { name });
const press = async (name: string) => fireEvent.click(await screen.findByRole("button", { name }));

test("a chat opens in its own space, and beside the inbox in place of the last one", async () => {
  const { spaces } = await rpc("spaces/list");
  const studio = spaces.find(({ name }) => name === "Studio")!;
  const { id: botId, name } = studio.bots[0]!;
  open();
  fireEvent.click(await chat(name));
  await waitFor(() => expect(stack.steps).toHaveLength(1));
  const params = { botId, name, spaceId: studio.id };
  expect(stack.steps).toEqual([["navigate", { pathname: "/thread", params }]]);
  expect(selectedSpaceId()).toBe(studio.id);

  // The fake router doesn't move by itself, so the path is set by hand to put a chat beside the
  // inbox. The next press must then use dismissTo instead of navigate.
  stack.path = "/thread";
  cleanup();
  open();
  fireEvent.click(await chat("Milo"));
  await waitFor(() => expect(stack.steps[1]).toEqual(["dismissTo", expect.anything()]));
});

test("a double tap opens a chat without complaint", async () => {
  open();
  const milo = await chat("Milo");
  // No wait in between, so the second press comes while the first is still being handled.
  fireEvent.click(milo);
  fireEvent.click(milo);
  await waitFor(() => expect(stack.steps).not.toEqual([]));
  expect(screen.queryByRole("alertdialog")).toBeNull();
});

test("one refused request doesn't hide what is archived", async () => {
  await service.fault({ procedure: "bots/listArchived", status: 503 });
  open();
  expect(await screen.findByRole("button", { name: "Archived, 2" })).toBeDefined();
});

test("an archived bot leaves the inbox beside its chat at once", async () => {
  const { current } = await rpc("spaces/list");
  open();
  await chat("Milo");
  await act(() =>
    archiveChat(
      "bot",
      current.bots.find(({ name }) => name === "Milo")!,
    ),
  );
  await waitFor(() => expect(screen.queryByText("Milo")).toBeNull());
});

test("a chat that another device archives is counted below the list", async () => {
  const { current } = await rpc("spaces/list");
  open();
  // Waiting for 2 first proves that the later 3 comes from the news and not from the first load.
  await screen.findByRole("button", { name: "Archived, 2" });
  // Goes straight to the server, past the client's archiveChat, so the open inbox learns of it
  // only through the news.
  await rpc("bots/archive", { botId: current.bots.find(({ name }) => name === "Milo")!.id });
  act(notifyChatNews); // or the next poll
  expect(await screen.findByRole("button", { name: "Archived, 3" })).toBeDefined();
});

test("a server that is away leaves what was saved, and says so until it is back", async () => {
  // This first run fills the saved inbox that the second one falls back on.
  open();
  await chat("Milo");
  cleanup();

  // While the answers are held, the request is neither answered nor failed: the saved chats must
  // show, without a notice. Only the release lets the failure through.
  await service.fault({ procedure: "spaces/list", status: 503, times: 2, held: true });
  open();
  await chat("Milo");
  expect(screen.queryByText("Could not reach the server")).toBeNull();
  await service.release();
  await screen.findByText("Could not reach the server");
  expect(await chat("Milo")).toBeDefined();
  // The request is unrelated to the chats: any answer shows that the server is back.
  await act(() => rpc("me")); // whoever else is answered first
  await waitFor(() => expect(screen.queryByText("Could not reach the server")).toBeNull());
});

test("with nothing saved, a slow server holds up the chats alone", async () => {
  await service.fault({ procedure: "spaces/list", status: 503, held: true });
  open();
  // The header is usable while the chats are still awaited, and waiting isn't yet reported as an
  // error.
  expect(await screen.findByRole("button", { name: "Account" })).toBeDefined();
  expect(screen.queryByRole("alert")).toBeNull();
  await service.release();
});

test("with nothing saved, a failure stands alone and can be tried again", async () => {
  await service.fault({ procedure: "spaces/list", status: 403 });
  open();
  await screen.findByRole("alert");
  // The hint to create a bot would be wrong here, as nobody knows yet whether there are any.
  expect(screen.queryByText("Tap + to create a bot")).toBeNull();
  await press("Try again");
  await chat("Milo");
  expect(screen.queryByRole("alert")).toBeNull();
});

test("another space shows its saved chats before the server answers", async () => {
  const { spaces } = await rpc("spaces/list");
  const studio = spaces.find(({ name }) => name === "Studio")!;
  open();
  await chat("Milo");
  // Moving to Studio and back is what makes the return to Personal a visit to a space with saved
  // chats.
  await press("Studio");
  await waitFor(() => expect(selectedSpaceId()).toBe(studio.id));
  expect(onSelectSpace).toHaveBeenCalledWith(studio.id);
  // An enabled heading means that the first switch is over, so the fault below hits the second
  // switch and not the rest of the first.
  await waitFor(() => expect(heading("Personal").disabled).toBe(false));

  await service.fault({ procedure: "spaces/list", held: true });
  await press("Personal");
  // The selection shows before the held answer arrives; the other heading stays disabled until
  // then.
  await waitFor(() => expect(heading("Personal").getAttribute("aria-pressed")).toBe("true"));
  expect(heading("Studio").disabled).toBe(true); // the server hasn't answered yet
});

test("a deleted space closes its chat at the side", async () => {
  const { id } = await rpc("spaces/create", { name: "Garden" });
  const { current } = await rpc("spaces/list");
  // The new space is selected before the pane opens, so deleting it forces a move to another one.
  await selectSpace(id);
  open();
  await press("Space actions for Garden");
  fireEvent.click(await screen.findByRole("menuitem", { name: "Delete space" }));
  // The menu item merely asks. The space is deleted, and the default one selected, after the
  // confirmation.
  expect(onSelectSpace).not.toHaveBeenCalled();
  await press("Delete");
  await waitFor(() => expect(onSelectSpace).toHaveBeenCalledWith(current.id));
  expect(selectedSpaceId()).toBe(current.id);
  await waitFor(() => expect(screen.queryByText("Garden")).toBeNull());
});

test("a space that was deleted on another device gives way to the default one", async () => {
  const { current } = await rpc("spaces/list");
  // No space has this id, as if the stored selection had outlived its space. The inbox must
  // recover by itself and not take this for an expired session.
  await selectSpace("deleted");
  open();
  await chat("Milo");
  await waitFor(() => expect(selectedSpaceId()).toBe(current.id));
  expect(screen.queryByText("Your session expired")).toBeNull();
});

test("a refusal above the saved chats can be tried again", async () => {
  open();
  await screen.findByRole("button", { name: "Archived, 2" }); // counted with the same procedure
  await service.fault({ procedure: "spaces/list", status: 403, message: "Not for you" });
  act(notifyChatNews);
  await screen.findByText("Not for you");
  await press("Try again");
  await waitFor(() => expect(screen.queryByText("Not for you")).toBeNull());
});

test("a new password keeps the inbox, a token that can't be stored ends it", async () => {
  open();
  await chat("Milo");
  await act(() => changePassword("correct horse", "battery staple"));
  await chat("Milo");
  // An empty list of steps means that the new password caused no redirect to the sign-in.
  expect(stack.steps).toEqual([]);

  // From here on no token can be written. The caught rejection below is expected; what counts is
  // the redirect.
  vi.spyOn(secureStore, "write").mockRejectedValue(new Error("full"));
  await act(() => saveSessionToken("other").catch(() => {}));
  await waitFor(() => expect(stack.steps).toContainEqual(["replace", explicitSignInRoute]));
});

test("a new bot opens at once, and only one is made", async () => {
  open();
  await press("Create");
  await press("New bot");
  // The second round starts without waiting for the first bot, so it has to be swallowed: one
  // navigation and one row are expected.
  await press("Create");
  await press("New bot");
  await waitFor(() => expect(stack.steps).toHaveLength(1));
  await waitFor(() => expect(screen.getAllByText("New Bot")).toHaveLength(1));
});

test("activity mode shows what the bots do, and is there again at the next start", async () => {
  open();
  await press("Activity");
  await screen.findByRole("button", { name: "Milo, Needs input" });
  cleanup();
  open();
  await screen.findByRole("button", { name: "Milo, Needs input" });
  // Turns the mode off again, since it is saved and would otherwise carry over.
  await press("Activity");
  expect(screen.queryByText("Now")).toBeNull();
});

test("a chat of another space takes the activity of the last one away", async () => {
  await saveActivityMode(true);
  // Registered before anything can fail, so the saved mode is reset even when the test breaks off.
  onTestFinished(() => void saveActivityMode(false));
  open();
  await screen.findByRole("button", { name: "Milo, Needs input" });
  fireEvent.click(await chat("Iris"));
  await waitFor(() => expect(screen.queryByText("Now")).toBeNull());
});
