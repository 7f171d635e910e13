import { act, cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import {
  afterAll,
  afterEach,
  beforeAll,
  beforeEach,
  expect,
  onTestFinished,
  test,
  vi,
} from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { changePassword } from "#client/session/account.ts";
import { saveApiBase } from "#client/session/server-change.ts";
import { clearSessionToken, saveSessionToken } from "#client/session/session.ts";
import { signUp } from "#client/session/sign-in.ts";
import { clearSpace, selectedSpaceId, selectSpace } from "#client/session/space.ts";
import { notifyArchivedChatsChanged } from "#client/stores/archived-chats.ts";
import { AlertHost } from "#platform/controls/alert.tsx";
import { secureStore } from "#platform/device/secure-store.ts";
// oxlint-disable-next-line no-restricted-imports -- the inbox is tested at the real service
import { startServer } from "#service/server.ts";
import { explicitSignInRoute } from "#ui/frame/routes.ts";
import { saveActivityMode } from "./activity-mode.ts";
import { InboxPane } from "./inbox-pane.tsx";

/** Where the app is, and how it got there. */
const place = vi.hoisted(() => ({ path: "/", steps: [] as unknown[] }));
const go = vi.hoisted(() => (way: string) => (to?: unknown) => void place.steps.push([way, to]));
vi.mock("expo-router", () => ({
  usePathname: () => place.path,
  useGlobalSearchParams: () => ({}),
  router: {
    push: go("push"),
    replace: go("replace"),
    dismissTo: go("dismissTo"),
    dismissAll: go("dismissAll"),
    canDismiss: () => place.path !== "/",
  },
}));

let server: Awaited<ReturnType<typeof startServer>>;
const onSelectSpace = vi.fn<(spaceId: string) => void>();

// happy-dom has no popovers.
HTMLElement.prototype.showPopover = () => {};
HTMLElement.prototype.hidePopover = () => {};

let people = 0;

beforeAll(async () => {
  server = await startServer({ faults: true });
  await saveApiBase(server.url);
});
afterAll(() => server.close());

beforeEach(async () => {
  people += 1;
  await signUp(`${people}@example.com`, "correct horse", "Ada");
  Object.assign(place, { path: "/", steps: [] });
  onSelectSpace.mockClear();
});

afterEach(async () => {
  cleanup();
  vi.restoreAllMocks();
  await clearSessionToken();
  await clearSpace();
});

const open = () =>
  render(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      <InboxPane onSelectSpace={onSelectSpace} />
      <AlertHost colorScheme="dark" okLabel="OK" />
    </SafeAreaInsetsContext>,
  );
const chat = (name: string) => screen.findByRole("button", { name: new RegExp(`^${name},`) });
const heading = (name: string) => screen.getByRole<HTMLButtonElement>("button", { name });
const press = async (name: string) => fireEvent.click(await screen.findByRole("button", { name }));
const order = (fault: object) =>
  act(() => fetch(`${server.url}/dev/fault`, { method: "POST", body: JSON.stringify(fault) }));

test("a chat opens in its own space, and beside the inbox in place of the last one", async () => {
  const { spaces } = await rpc("spaces/list");
  const studio = spaces.find(({ name }) => name === "Studio")!;
  const { id: botId, name } = studio.bots[0]!;
  open();
  fireEvent.click(await chat(name));
  await waitFor(() => expect(place.steps).toHaveLength(1));
  expect(place.steps).toEqual([["push", { pathname: "/thread", params: { botId, name } }]]);
  expect(selectedSpaceId()).toBe(studio.id);

  place.path = "/thread";
  cleanup();
  open();
  fireEvent.click(await chat("Milo"));
  await waitFor(() => expect(place.steps[1]).toEqual(["replace", expect.anything()]));
});

test("a double tap opens a chat without complaint", async () => {
  open();
  const milo = await chat("Milo");
  fireEvent.click(milo);
  fireEvent.click(milo);
  await waitFor(() => expect(place.steps).not.toEqual([]));
  expect(screen.queryByRole("alertdialog")).toBeNull();
});

test("an archived bot leaves the inbox beside its chat at once", async () => {
  const { current } = await rpc("spaces/list");
  open();
  await chat("Milo");
  await rpc("bots/archive", { botId: current.bots.find(({ name }) => name === "Milo")!.id });
  act(notifyArchivedChatsChanged);
  await waitFor(() => expect(screen.queryByText("Milo")).toBeNull());
});

test("a server that is away leaves what was saved, and says so until it is back", async () => {
  open();
  await chat("Milo");
  cleanup();

  await order({ procedure: "spaces/list", status: 503, times: 2, delay: 200 });
  open();
  await chat("Milo");
  expect(screen.queryByText("Could not reach the server")).toBeNull();
  await screen.findByText("Could not reach the server");
  expect(await chat("Milo")).toBeDefined();
  await act(() => rpc("me")); // whoever else is answered first
  await waitFor(() => expect(screen.queryByText("Could not reach the server")).toBeNull());
});

test("with nothing saved, a failure stands alone and can be tried again", async () => {
  await order({ procedure: "spaces/list", status: 403 });
  open();
  await screen.findByRole("alert");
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
  await press("Studio");
  await waitFor(() => expect(selectedSpaceId()).toBe(studio.id));
  expect(onSelectSpace).toHaveBeenCalledWith(studio.id);
  await waitFor(() => expect(heading("Personal").disabled).toBe(false));

  await order({ procedure: "spaces/list", delay: 1000 });
  await press("Personal");
  await waitFor(() => expect(heading("Personal").getAttribute("aria-pressed")).toBe("true"));
  expect(heading("Studio").disabled).toBe(true); // the server hasn't answered yet
});

test("a deleted space closes its chat at the side", async () => {
  const { id } = await rpc("spaces/create", { name: "Garden" });
  const { current } = await rpc("spaces/list");
  await selectSpace(id);
  open();
  await press("Space actions for Garden");
  fireEvent.click(await screen.findByRole("menuitem", { name: "Delete space" }));
  expect(onSelectSpace).not.toHaveBeenCalled();
  await press("Delete");
  await waitFor(() => expect(onSelectSpace).toHaveBeenCalledWith(current.id));
  expect(selectedSpaceId()).toBe(current.id);
  await waitFor(() => expect(screen.queryByText("Garden")).toBeNull());
});

test("a new password keeps the inbox, a token that can't be stored ends it", async () => {
  open();
  await chat("Milo");
  await act(() => changePassword("correct horse", "battery staple"));
  await chat("Milo");
  expect(place.steps).toEqual([]);

  vi.spyOn(secureStore, "write").mockRejectedValue(new Error("full"));
  await act(() => saveSessionToken("other").catch(() => {}));
  await waitFor(() => expect(place.steps).toContainEqual(["replace", explicitSignInRoute]));
});

test("a new bot opens at once, and only one is made", async () => {
  open();
  await press("Create");
  await press("New bot");
  await press("Create");
  await press("New bot");
  await waitFor(() => expect(place.steps).toHaveLength(1));
  await waitFor(() => expect(screen.getAllByText("New Bot")).toHaveLength(1));
});

test("activity mode shows what the bots do, and is there again at the next start", async () => {
  open();
  await press("Activity");
  await screen.findByRole("button", { name: "Milo, Needs input" });
  cleanup();
  open();
  await screen.findByRole("button", { name: "Milo, Needs input" });
  await press("Activity");
  expect(screen.queryByText("Now")).toBeNull();
});

test("a chat of another space takes the activity of the last one away", async () => {
  await saveActivityMode(true);
  onTestFinished(() => saveActivityMode(false));
  open();
  await screen.findByRole("button", { name: "Milo, Needs input" });
  fireEvent.click(await chat("Iris"));
  await waitFor(() => expect(screen.queryByText("Now")).toBeNull());
});
