/*
 * Checks how the session token, the verified scope and the name of the artifact folder behave over
 * changes, relaunches and a key store that fails. Each test works on freshly loaded modules, and
 * calling startApp within a test stands for a relaunch: what is found afterwards must have come
 * from the key store. Failures are made by spying on the same store instance that the modules use.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { defaultApiBase } from "./address.ts";

type Session = typeof import("./session.ts");
type Scopes = typeof import("./verified-scope.ts");
type Artifacts = typeof import("./artifact-session.ts");
type Store = (typeof import("#platform/device/secure-store.ts"))["secureStore"];

/**
 * startApp assigns these anew. A function kept from before a relaunch would still work on the old
 * module's memory.
 */
let session: Session;
let scopes: Scopes;
let artifacts: Artifacts;
let store: Store;

const scope = { apiBase: defaultApiBase(), userId: "u", spaceId: "s", selectionId: null };

/** What is in the key store stays, everything in memory is gone. */
async function startApp() {
  // Emptying the registry makes the imports below run their modules again, so state such as the
  // `epoch` and `remembered` of the artifact session starts afresh. They share one new store,
  // which is why a spy on `store` reaches them all.
  vi.resetModules();
  ({ secureStore: store } = await import("#platform/device/secure-store.ts"));
  session = await import("./session.ts");
  scopes = await import("./verified-scope.ts");
  artifacts = await import("./artifact-session.ts");
}

beforeEach(async () => {
  // The first start serves to clear the token that the last test left. The second gives counters
  // that begin at zero, as the first test expects.
  await startApp();
  await session.clearSessionToken();
  await startApp();
});
// Comes before the next beforeEach, whose clearing needs a key store that works again.
afterEach(() => void vi.restoreAllMocks());

test("a token outlives the app, and its generation is ready once it is stored", async () => {
  const seen: [number, number][] = [];
  session.subscribeSessionGeneration(() =>
    seen.push([session.currentSessionGeneration(), session.currentReadySessionGeneration()]),
  );
  const saving = session.saveSessionToken("first");
  // The save is still under way when this load begins, so it gets no token rather than one that
  // isn't stored yet.
  expect(await session.loadSessionToken()).toBe("");
  await saving;
  // Listeners hear twice of one save: at [1, 0] the change has begun, at [1, 1] the token is
  // stored.
  expect(seen).toEqual([
    [1, 0],
    [1, 1],
  ]);
  await startApp();
  expect(await session.loadSessionToken()).toBe("first");
});

test("a read that overlaps a change never gives the old token", async () => {
  await session.saveSessionToken("old");
  const reading = session.loadSessionToken();
  // Nothing is awaited between the read and this change, so the read is still open when the token
  // changes.
  const saving = session.saveSessionToken("new");
  expect(await reading).toBe("");
  await saving;
  expect(await session.loadSessionToken()).toBe("new");
});

test("of two changes at once the later one holds", async () => {
  await Promise.all([session.saveSessionToken("first"), session.saveSessionToken("second")]);
  expect(await session.loadSessionToken()).toBe("second");
  await Promise.all([session.saveSessionToken("third"), session.clearSessionToken()]);
  expect(await session.loadSessionToken()).toBe("");
  // A change that was overtaken leaves no gap: the ready generation has caught up.
  expect(session.currentReadySessionGeneration()).toBe(session.currentSessionGeneration());
});

test("every change cleans up, whatever a cleaner does", async () => {
  const cleaned: string[] = [];
  // Registered first, so that the other cleaner runs only if this error is contained.
  session.registerSessionDiskCache(() => {
    throw new Error("Broken cleaner");
  });
  session.registerSessionDiskCache(() => void cleaned.push("chats"));
  await session.saveSessionToken("a");
  await session.clearSessionToken();
  // One entry for the save and one for the clearing.
  expect(cleaned).toEqual(["chats", "chats"]);
});

test("a token is replaced only while nothing else has changed", async () => {
  await session.saveSessionToken("old");
  const generation = session.currentSessionGeneration();
  // A generation that has passed changes nothing, not even the counter.
  expect(await session.replaceSessionTokenIfCurrent(generation - 1, "late")).toBe(false);
  expect(session.currentSessionGeneration()).toBe(generation);
  expect(await session.replaceSessionTokenIfCurrent(generation, "new")).toBe(true);
  expect(await session.loadSessionToken()).toBe("new");
});

test("a device that refuses to store a token", async () => {
  await session.saveSessionToken("old");
  vi.spyOn(store, "write").mockRejectedValue(new Error("Full"));
  await expect(session.saveSessionToken("new")).rejects.toThrow("Full");
  // After a failed save neither token is given out, whereas a failed replacement below still
  // leaves the new one in use for this run.
  expect(await session.loadSessionToken()).toBe("");

  const generation = session.currentSessionGeneration();
  await expect(session.replaceSessionTokenIfCurrent(generation, "new")).rejects.toThrow("Full");
  expect(await session.loadSessionToken()).toBe("new");
  // Writing is still refused here, yet restoring doesn't fail.
  await session.restoreSessionToken("old");
  expect(await session.loadSessionToken()).toBe("old");
});

test("a device that won't delete a token has it overwritten, or reads as signed out", async () => {
  await session.saveSessionToken("old");
  vi.spyOn(store, "remove").mockRejectedValue(new Error("Locked"));
  // True although the removal failed, because an empty token could be written over the old one.
  expect(await session.clearSessionToken()).toBe(true);
  expect(await store.read("velmorix.session_token")).toBe("");

  await session.saveSessionToken("old");
  vi.spyOn(store, "write").mockRejectedValue(new Error("Locked"));
  // With both ways barred the result is false, but this run reads as signed out all the same.
  expect(await session.clearSessionToken()).toBe(false);
  expect(await session.loadSessionToken()).toBe("");
});

test("the verified scope belongs to its token", async () => {
  await session.saveSessionToken("mine");
  await scopes.saveVerifiedIntegrationsScope(session.currentSessionGeneration(), scope);
  expect(await scopes.loadVerifiedIntegrationsScope()).toEqual(scope);
  await startApp();
  // The user is known without waiting only after the scope has been loaded once in this run.
  expect(scopes.knownVerifiedUserId()).toBeNull();
  expect(await scopes.loadVerifiedIntegrationsScope()).toEqual(scope);
  expect(scopes.knownVerifiedUserId()).toBe(scope.userId);

  const old = session.currentSessionGeneration();
  await session.saveSessionToken("other");
  // The generation was noted before the token changed, so this late answer must not be bound to
  // the new token. The relaunch below shows that it wasn't stored either.
  await scopes.saveVerifiedIntegrationsScope(old, scope);
  expect(scopes.knownVerifiedUserId()).toBeNull();
  expect(await scopes.loadVerifiedIntegrationsScope()).toBeNull();
  await startApp();
  expect(await scopes.loadVerifiedIntegrationsScope()).toBeNull();
});

test("a verified scope that the device refused to store is stored the next time", async () => {
  await session.saveSessionToken("mine");
  const save = () =>
    scopes.saveVerifiedIntegrationsScope(session.currentSessionGeneration(), scope);
  // Only the first write fails. The second save has the same scope and must not be skipped as
  // already done.
  vi.spyOn(store, "write").mockRejectedValueOnce(new Error("Full"));
  await save();
  await save();
  await startApp();
  expect(await scopes.loadVerifiedIntegrationsScope()).toEqual(scope);
});

// JSON leaves out an undefined `selectionId`, so the first case lacks the field, which is not the
// same as null.
test.for([
  { ...scope, token: "mine", selectionId: undefined },
  { ...scope, token: "another" },
  { ...scope, token: "mine", userId: "" },
])("a stored scope that is not as it should be counts as none", async (stored) => {
  await session.saveSessionToken("mine");
  // With nothing in memory, the load has to judge what is in the key store.
  await startApp();
  await store.write("velmorix.integrations-scope", JSON.stringify(stored));
  expect(await scopes.loadVerifiedIntegrationsScope()).toBeNull();
});

test("a session keeps its folder over launches, and no other session gets it", async () => {
  await session.saveSessionToken("mine");
  const folder = await artifacts.artifactCacheSession("mine");
  expect(await artifacts.artifactCacheSession("mine")).toBe(folder);
  await startApp();
  expect(await artifacts.artifactCacheSession("mine")).toBe(folder);
  expect(await artifacts.artifactCacheSession("other")).not.toBe(folder);

  // The call notes the epoch at once and the invalidation raises it before the answer is there, so
  // the check inside the queue throws.
  const asked = artifacts.artifactCacheSession("mine");
  void artifacts.invalidateArtifactCacheSession();
  await expect(asked).rejects.toThrow("Artifact session changed");
  await expect(artifacts.artifactCacheSession("")).rejects.toThrow("Artifact session changed");
  expect(await artifacts.artifactCacheSession("mine")).not.toBe(folder);
});

test("a session keeps its folder on a device that is full", async () => {
  const folder = await artifacts.artifactCacheSession("mine");
  await startApp();
  vi.spyOn(store, "write").mockRejectedValue(new Error("Full"));
  // An entry that was read from the store counts as stored and isn't written again, so the full
  // device doesn't matter.
  expect(await artifacts.artifactCacheSession("mine")).toBe(folder);
  const other = await artifacts.artifactCacheSession("other");
  // This name could not be stored, but it is remembered for the run and found again by its token.
  expect(await artifacts.artifactCacheSession("other")).toBe(other);
});

test("a renewed token keeps the folder, also of a token that the device refused to store", async () => {
  await session.saveSessionToken("old");
  vi.spyOn(store, "write").mockRejectedValueOnce(new Error("Full"));
  const replacing = session.replaceSessionTokenIfCurrent(
    session.currentSessionGeneration(),
    "mine",
  );
  await expect(replacing).rejects.toThrow("Full");
  const folder = await artifacts.artifactCacheSession("mine");
  // A folder moves to a new token only if its entry bears the old one, so "mine" has to count as
  // the old token though storing it failed.
  await session.renewSessionTokenIfCurrent(session.currentSessionGeneration(), "renewed");
  expect(await artifacts.artifactCacheSession("renewed")).toBe(folder);
});

test("a stored folder name that leads elsewhere is replaced", async () => {
  // The name becomes a folder, and the dots and the slash don't fit the pattern that loadEntry
  // demands, so a new name is made.
  const stored = { token: "mine", namespace: "../documents" };
  await store.write("velmorix.artifact-cache-session", JSON.stringify(stored));
  expect(await artifacts.artifactCacheSession("mine")).toMatch(/^[a-z0-9]+-[a-z0-9]+$/);
});

test("a key store that fails for a moment doesn't cost a session its folder", async () => {
  const folder = await artifacts.artifactCacheSession("mine");
  await startApp();
  vi.spyOn(store, "read").mockRejectedValueOnce(new Error("Locked"));
  // The error has to reach the caller. Taken for a missing entry, it would start a new folder and
  // write its name over the stored one. Nothing was remembered, so the next call reads again.
  await expect(artifacts.artifactCacheSession("mine")).rejects.toThrow("Locked");
  expect(await artifacts.artifactCacheSession("mine")).toBe(folder);
});
