/*
 * Runs changes of server and space against a store that outlasts each simulated restart.
 * `startApp` loads the modules afresh and fills the shared variables anew, so what the modules
 * held in memory is gone and only stored values carry over. Many tests therefore look at memory
 * and store alike. Failures are brought about by spies on the store or on `localStorage`; the
 * hooks remove the stored keys before a test and lift the spies after it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "#tests/network.ts";

type Change = typeof import("./server-change.ts");
type Spaces = typeof import("../session/space.ts");
type Session = typeof import("../session/session.ts");
type Server = typeof import("../session/server.ts");
type Store = (typeof import("#platform/device/secure-store.ts"))["secureStore"];

let change: Change;
let spaces: Spaces;
let session: Session;
let server: Server;
let store: Store;

async function startApp(prepare = () => {}) {
  vi.resetModules();
  // Imported after the reset, so that this is the instance which the modules below get too. A spy
  // that `prepare` puts on it is then in place before `loadApiBase` reads.
  ({ secureStore: store } = await import("#platform/device/secure-store.ts"));
  prepare();
  change = await import("./server-change.ts");
  spaces = await import("../session/space.ts");
  session = await import("../session/session.ts");
  server = await import("../session/server.ts");
  await change.loadApiBase();
}

const keys = ["api_base", "space_id", "space_rollback", "session_token"];

beforeEach(async () => {
  const { secureStore } = await import("#platform/device/secure-store.ts");
  for (const key of keys) await secureStore.remove(`velmorix.${key}`);
  await startApp();
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/** The store fails for one key alone. */
function refuseToWrite(key: string) {
  // Taken before the spy replaces the method; otherwise the mock would call itself.
  const write = store.write.bind(store);
  vi.spyOn(store, "write").mockImplementation((name, value) =>
    name === key ? Promise.reject(new Error("Full")) : write(name, value),
  );
}

test("moving to another server signs out, and is still there after a restart", async () => {
  await session.saveSessionToken("token of a");
  await spaces.selectSpace("space of a");
  expect(await change.saveApiBase("b.example/path")).toEqual({
    ok: true,
    url: "https://b.example",
  });
  expect(await session.loadSessionToken()).toBe("");
  expect(spaces.selectedSpaceId()).toBeNull();

  await startApp();
  expect(server.currentApiBase()).toBe("https://b.example");
  expect(spaces.selectedSpaceId()).toBeNull();
});

test("the server that one leaves ends the session and the notifications", async () => {
  const sent = answerRequests(() => Response.json({}));
  const heard = () =>
    sent
      .filter(({ url }) => url.startsWith("https://a.example"))
      .map(({ path, headers }) => [path, headers.get("authorization")]);
  await change.saveApiBase("a.example");
  await session.saveSessionToken("token of a");
  // The change clears the credentials first, fails at the address and puts them back, so the old
  // server must hear nothing.
  refuseToWrite("velmorix.api_base");
  await change.saveApiBase("b.example");
  expect(heard()).toEqual([]); // the session goes on

  vi.restoreAllMocks();
  await change.saveApiBase("b.example");
  // `saveApiBase` doesn't wait for the farewell, so the requests may come after it returns. They
  // carry the token because the headers were captured before it was cleared.
  await vi.waitFor(() =>
    expect(heard()).toEqual([
      ["/rpc/notifications/unregisterPush", "Bearer token of a"],
      ["/api/auth/sign-out", "Bearer token of a"],
    ]),
  );
});

test("until the address has been loaded, no other server is asked", async () => {
  await change.saveApiBase("b.example");
  vi.resetModules();
  const { currentApiBase } = await import("../session/server.ts");
  expect(currentApiBase()).toBe("https://b.example");
});

test("a store that fails for a moment doesn't lead to another server", async () => {
  await change.saveApiBase("b.example");
  // Only the first read fails, the one for the address; `loadApiBase` then turns to `readApiBase`.
  await startApp(() => vi.spyOn(store, "read").mockRejectedValueOnce(new Error("Locked")));
  expect(server.currentApiBase()).toBe("https://b.example");
});

test("whoever waits for the address and the space shares one load", async () => {
  await spaces.selectSpace("here");
  await startApp();
  const before = spaces.spaceSelectionGeneration();
  // This call gets the promise that `startApp` has waited for, so the space isn't loaded a second
  // time.
  await change.loadApiBase();
  expect(spaces.spaceSelectionGeneration()).toBe(before);
});

test("of two quick switches the next start finds the later one's space", async () => {
  const write = store.write.bind(store);
  const { promise: laterIsStored, resolve } = Promise.withResolvers<void>();
  vi.spyOn(store, "write").mockImplementation(async (key, value) => {
    // Holds back the write of "first" until `selectSpace("second")` has returned, so the older
    // value reaches the store last.
    if (value === "first") await laterIsStored;
    await write(key, value);
  });
  const first = spaces.selectSpace("first");
  await vi.waitUntil(() => spaces.selectedSpaceId() === "first");
  await spaces.selectSpace("second");
  resolve();
  await first;
  await startApp();
  expect(spaces.selectedSpaceId()).toBe("second");
});

test("no token is read or stored for an address that is only a guess", async () => {
  await change.saveApiBase("b.example");
  await session.saveSessionToken("token of b");
  const getItem = localStorage.getItem.bind(localStorage);
  const locked = vi.spyOn(localStorage, "getItem").mockImplementation((key) => {
    // The address stays unreadable while other keys can be read, so the load ends without an
    // address and `loading` is emptied for another try.
    if (key.endsWith("api_base")) throw new Error("Locked");
    return getItem(key);
  });
  await startApp();
  const { captureApiRequestContext } = await import("../api/request-context.ts");
  expect((await captureApiRequestContext()).headers).not.toHaveProperty("authorization");
  await expect(session.saveSessionToken("another")).rejects.toThrow("Could not continue");
  expect(await change.resetApiBase()).toMatchObject({ ok: false });

  locked.mockRestore();
  expect(await session.loadSessionToken()).toBe(""); // this caller may still hold the guess
  // The address is readable again, and the token of b is still stored: neither the refused save
  // nor the failed reset has cost the person the session.
  expect(await captureApiRequestContext()).toMatchObject({
    apiBase: "https://b.example",
    headers: { authorization: "Bearer token of b" },
  });
});

test("the same address again keeps the session", async () => {
  await change.saveApiBase("b.example");
  await session.saveSessionToken("mine");
  const told = vi.fn<() => void>();
  server.subscribeApiBase(told);
  await change.saveApiBase("https://b.example");
  expect(await session.loadSessionToken()).toBe("mine");
  expect(told).toHaveBeenCalledOnce();
});

test("back to the default removes the custom address", async () => {
  const standard = server.currentApiBase();
  await change.saveApiBase("b.example");
  // Goes through `resetApiBase`, which removes the key instead of writing the default into it.
  await change.saveApiBase(standard);
  expect(server.currentApiBase()).toBe(standard);
  expect(await store.read("velmorix.api_base")).toBeNull();
});

test("an address that can't be stored leaves everything as it was", async () => {
  await session.saveSessionToken("mine");
  await spaces.selectSpace("here");
  const before = server.currentApiBase();
  refuseToWrite("velmorix.api_base");
  expect(await change.saveApiBase("b.example")).toEqual({
    ok: false,
    error: "Could not save the server URL",
  });
  // Token and space were already cleared when the write failed; `restoreCredentials` has brought
  // them back.
  expect(server.currentApiBase()).toBe(before);
  expect(await session.loadSessionToken()).toBe("mine");
  expect(spaces.selectedSpaceId()).toBe("here");
});

test("a space comes back when the app ended in the middle of a change of server", async () => {
  const apiBase = server.currentApiBase();
  // The kind of record that `clearCredentialsForEndpointChange` leaves before it clears the space.
  // It names the server still in use, so the start takes the space back, stores it and drops the
  // record.
  await store.write("velmorix.space_rollback", JSON.stringify({ apiBase, spaceId: "here" }));
  await startApp();
  expect(spaces.selectedSpaceId()).toBe("here");
  expect(await store.read("velmorix.space_id")).toBe("here");
  expect(await store.read("velmorix.space_rollback")).toBeNull();
});

// A record for another server, two of the wrong shape and one that is no JSON. Each is also
// removed, so it can't come up at a later start.
test.for(['{"apiBase":"https://other.example","spaceId":"there"}', "[]", "null", "{"])(
  "a rollback record %s selects nothing",
  async (record) => {
    await store.write("velmorix.space_rollback", record);
    await startApp();
    expect(spaces.selectedSpaceId()).toBeNull();
    expect(await store.read("velmorix.space_rollback")).toBeNull();
  },
);

test("a stored address that is no longer allowed is passed over", async () => {
  const standard = server.currentApiBase();
  await store.write("velmorix.api_base", "http://public.example");
  await startApp();
  expect(server.currentApiBase()).toBe(standard);
});

test("of two selections the later one holds, in memory and in the store", async () => {
  const results = await Promise.all([spaces.selectSpace("first"), spaces.selectSpace("second")]);
  // The overtaken call answers false, though nothing failed in the store.
  expect(results).toEqual([false, true]);
  // A space that is already selected stays, and the answer is still true.
  expect(await spaces.selectInitialSpace("third")).toBe(true);
  expect(spaces.selectedSpaceId()).toBe("second");
  expect(await store.read("velmorix.space_id")).toBe("second");
});

test("a load that comes late doesn't undo a selection", async () => {
  await spaces.selectSpace("old");
  const read = Promise.withResolvers<string>();
  // The read of the address hangs. `loadServerAndSpace` has taken its sequence number before it,
  // so the selection of "new" comes later than that number and the load must not replace it.
  const starting = startApp(() => vi.spyOn(store, "read").mockReturnValueOnce(read.promise));
  // `loadApiBase` is the last step of `startApp`, so once it reads, `spaces` is the fresh module.
  await vi.waitFor(() => expect(store.read).toHaveBeenCalled());
  await spaces.selectSpace("new");
  read.resolve("");
  await starting;
  expect(spaces.selectedSpaceId()).toBe("new");
});

test("a selection that can't be stored is taken back", async () => {
  await spaces.selectSpace("old");
  refuseToWrite("velmorix.space_id");
  expect(await spaces.selectSpace("new")).toBe(false);
  expect(spaces.selectedSpaceId()).toBe("old");
  const before = spaces.spaceSelectionGeneration();
  // Selecting what is already selected succeeds though this key still can't be written, and it
  // doesn't count as a new selection.
  expect(await spaces.selectSpace("old")).toBe(true);
  expect(spaces.spaceSelectionGeneration()).toBe(before);
});

test("the space after a deleted one is found again through the rollback record", async () => {
  refuseToWrite("velmorix.space_id");
  // The write of the space is refused, so only the rollback record can carry "next" over the
  // restart.
  expect(await spaces.adoptDeletedSpaceFallback("next")).toBe(true);
  vi.restoreAllMocks();
  await startApp();
  expect(spaces.selectedSpaceId()).toBe("next");
});

test("a space that can't be deleted from the store is overwritten", async () => {
  await spaces.selectSpace("here");
  vi.spyOn(store, "remove").mockRejectedValue(new Error("Locked"));
  expect(await spaces.clearSpace()).toBe(true);
  expect(spaces.selectedSpaceId()).toBeNull();
  expect(await store.read("velmorix.space_id")).toBe("");
});
