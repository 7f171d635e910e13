/*
 * Runs the settings store against a small server in memory. `server.settings` is what was really
 * saved and `shown` is what a screen would display, so comparing the two tells an edit that only
 * shows from one that has arrived. The stores share the save chain "key", which outlives a store:
 * a test has to wait for its saves, or they would hold up those of the next.
 */
import { expect, test } from "vitest";
import type { ModelRoleChoice, ModelRoleView } from "#contract/models/roles.ts";
import { createModelRoleSettings, modelRoleListPatch } from "./role-settings.ts";

const model = (modelId: string): ModelRoleChoice => ({ provider: "acme", modelId });
const add = (id: string) => (now: ModelRoleView) => ({ backups: [...now.backups, model(id)] });
const ids = (settings: ModelRoleView | null) => settings?.backups.map(({ modelId }) => modelId);

/** Refuses a save whose last model is "bad". */
function role() {
  const server = {
    settings: { primary: null, backups: [] } as ModelRoleView,
    isDown: false,
    nextLoad: undefined as Promise<ModelRoleView> | undefined,
  };
  const store = createModelRoleSettings(
    {
      async load() {
        // Taken and cleared in one go, so a promise put here delays a single load and the next one
        // answers normally.
        const { nextLoad } = server;
        server.nextLoad = undefined;
        if (server.isDown) throw new Error();
        return nextLoad ?? server.settings;
      },
      catalog: async () => [],
      async save({ backups = [] }) {
        // Keeps a save under way for a moment, so that further edits and loads can come in before
        // it ends.
        await new Promise((resolve) => setTimeout(resolve));
        if (backups.at(-1)?.modelId === "bad") throw new Error("Refused");
        return (server.settings = { primary: null, backups });
      },
    },
    "key",
  );
  return { server, store, shown: () => ids(store.snapshot().settings) };
}

test("edits show at once; a refused one takes those behind it back, but not later ones", async () => {
  const { server, store, shown } = role();
  await store.load();
  // "c" is built on the list that already holds "bad" and is sent as a, bad, c. The server would
  // accept that, as its last model is fine, so it is the queue that must drop it.
  const saves = ["a", "bad", "c"].map((id) => store.save(add(id)));
  expect(shown()).toEqual(["a", "bad", "c"]);
  await Promise.all(saves);
  expect([shown(), ids(server.settings), store.snapshot().error]).toEqual([
    ["a"],
    ["a"],
    "Refused",
  ]);
  // Begins after the refusal and is built on the confirmed list, hence a, d.
  await store.save(add("d"));
  expect([ids(server.settings), store.snapshot().error]).toEqual([["a", "d"], null]);
});

test("an edit waits for a load, and is dropped after one that failed", async () => {
  const { server, store, shown } = role();
  void store.load();
  await store.save(add("a"));
  server.isDown = true;
  void store.load();
  // The edit waits for the failing load, then finds the store stale and is dropped without
  // reaching the server.
  await store.save(add("b"));
  expect(store.snapshot()).toMatchObject({ stale: true, error: "Could not load models" });
  expect([shown(), ids(server.settings)]).toEqual([["a"], ["a"]]);
});

test("edits stay in order although the load that the first waits for is overtaken", async () => {
  const { server, store } = role();
  const slow = Promise.withResolvers<ModelRoleView>();
  server.nextLoad = slow.promise;
  void store.load();
  const first = store.save(add("a"));
  // The newer load takes over the list of waiting edits. If it began an empty one, "a" would be
  // lost or come after "b".
  void store.load();
  await Promise.all([first, store.save(add("b"))]);
  slow.resolve(server.settings);
  expect(ids(server.settings)).toEqual(["a", "b"]);
});

test("a load reads only after the saves on their way, and hides their failure", async () => {
  const { store, shown } = role();
  await store.load();
  void store.save(add("a"));
  void store.save(add("bad"));
  // The load starts after both saves were made, so the refusal of "bad" belongs to an older state
  // and isn't published.
  await store.load();
  expect([shown(), store.snapshot().error]).toEqual([["a"], null]);
});

const [p, a] = [model("p"), model("a")];

// A list whose first model is already the primary leaves `primary` out of the change, and so does
// a role without one. A new first model, or an empty list, has to name it.
test.each([
  [null, [p, a], { backups: [p, a] }],
  [p, [p, a], { backups: [a] }],
  [p, [a, p], { primary: a, backups: [p] }],
  [p, [], { primary: null, backups: [] }],
])("with the primary %j the list %j is saved as %j", (primary, list, change) => {
  // The strict comparison also fails for a `primary` that is present but undefined.
  expect(modelRoleListPatch({ primary, backups: [] }, list)).toStrictEqual(change);
});
