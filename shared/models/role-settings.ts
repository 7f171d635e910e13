import { modelRoleChoiceKey } from "#contract/models/backups.ts";
import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import type { ModelRoleChoice, ModelRoleUpdate, ModelRoleView } from "#contract/models/roles.ts";
import { createStore } from "../state/store.ts";
import { createTurns } from "../state/turns.ts";

export interface ModelRoleAdapter {
  load: () => Promise<ModelRoleView>;
  catalog: () => Promise<readonly ModelCatalogEntry[]>;
  /** Answers with what the server holds afterwards. */
  save: (change: ModelRoleUpdate) => Promise<ModelRoleView>;
}

export interface ModelRoleSnapshot {
  /** With the edits that are still on their way. */
  settings: ModelRoleView | null;
  catalog: readonly ModelCatalogEntry[];
  /** A load is under way. */
  busy: boolean;
  /** The last load failed: saves are dropped until one succeeds. */
  stale: boolean;
  error: string | null;
}

export type ModelRoleChange = ModelRoleUpdate | ((settings: ModelRoleView) => ModelRoleUpdate);

/** Shared by all stores, so that the saves of a screen that was closed and opened stay in order. */
const saveChains = new Map<string, { tail: Promise<void>; failures: number }>();

/** Saves that wait behind one that fails are dropped, since they were built on it. */
async function queueSave(
  key: string,
  send: () => Promise<void>,
  onFailure: (failure: unknown) => void,
) {
  const chain = saveChains.get(key) ?? { tail: Promise.resolve(), failures: 0 };
  const { failures } = chain;
  const own = chain.tail
    .then(() => (chain.failures === failures ? send() : undefined))
    .catch((failure: unknown) => {
      chain.failures += 1;
      onFailure(failure);
    });
  chain.tail = own;
  saveChains.set(key, chain);
  await own;
  if (chain.tail === own) saveChains.delete(key);
}

const messageOf = (failure: unknown, fallback: string) =>
  (failure instanceof Error && failure.message) || fallback;

/**
 * One role's models. An edit shows at once and is taken back when its save fails. `load` and `save`
 * never fail: what goes wrong stands in the snapshot.
 */
export function createModelRoleSettings(
  adapter: ModelRoleAdapter,
  chainKey: string,
  initial?: { settings: ModelRoleView; catalog: readonly ModelCatalogEntry[] },
) {
  const store = createStore<ModelRoleSnapshot>({
    settings: null,
    catalog: [],
    ...initial,
    busy: !initial,
    stale: false,
    error: null,
  });
  const publish = (change: Partial<ModelRoleSnapshot>) => store.set({ ...store.read(), ...change });
  const loads = createTurns();
  let confirmed = initial?.settings ?? null;
  /** The edits that were made during the load under way, in their order. */
  let waiting: (() => void)[] | undefined;

  async function load() {
    const isLatest = loads.begin();
    waiting ??= [];
    publish({ busy: true, error: null });
    try {
      await saveChains.get(chainKey)?.tail;
      const [settings, catalog] = await Promise.all([adapter.load(), adapter.catalog()]);
      if (!isLatest()) return;
      confirmed = settings;
      finishLoad({ settings, catalog, stale: false });
    } catch (failure) {
      if (!isLatest()) return;
      finishLoad({ stale: true, error: messageOf(failure, "Could not load models") });
    }
  }

  function finishLoad(outcome: Partial<ModelRoleSnapshot>) {
    const edits = waiting ?? [];
    waiting = undefined;
    publish({ ...outcome, busy: false });
    for (const edit of edits) edit();
  }

  async function save(change: ModelRoleChange): Promise<void> {
    if (waiting) await new Promise<void>((begin) => waiting?.push(begin));
    const { settings, busy, stale } = store.read();
    if (busy || stale || !settings) return undefined;

    const update = typeof change === "function" ? change(settings) : change;
    const hasNoNewerLoad = loads.note();
    const { primary = settings.primary, backups = settings.backups } = update;
    publish({ settings: { ...settings, primary, backups }, error: null });
    return queueSave(
      chainKey,
      async () => {
        confirmed = await adapter.save(update);
      },
      (failure) => {
        if (!hasNoNewerLoad()) return;
        publish({ settings: confirmed, error: messageOf(failure, "Could not save models") });
      },
    );
  }

  return {
    subscribe: store.subscribe,
    snapshot: store.read,
    load,
    save,
  };
}

/** The change that makes this the role's list. An empty place of the primary stays empty. */
export function modelRoleListPatch(
  { primary }: ModelRoleView,
  list: readonly ModelRoleChoice[],
): ModelRoleUpdate {
  if (!primary) return { backups: [...list] };
  const [first = null, ...backups] = list;
  const keepsPrimary = first !== null && modelRoleChoiceKey(first) === modelRoleChoiceKey(primary);
  return keepsPrimary ? { backups } : { primary: first, backups };
}
