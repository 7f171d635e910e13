import { errorText } from "#client/errors/error-text.ts";
import { t } from "#i18n/t.ts";
import { createStore } from "#shared/state/store.ts";
import { type ListedArtifact, listSpaceArtifacts } from "./artifact-library.ts";

export interface ArtifactPagesState {
  /** Null until the first page is there. */
  items: ListedArtifact[] | null;
  /** Null after the last page. */
  cursor: string | null;
  /** Why there is no first page. */
  loadError: string | null;
  more: "idle" | "loading" | "failed";
}

const PAGE_SIZE = 30;

/** The files of one bot, or of the whole space, as far as they are loaded. */
export function createArtifactPages(botId: string | undefined) {
  const store = createStore<ArtifactPagesState>({
    items: null,
    cursor: null,
    loadError: null,
    more: "idle",
  });
  const change = (next: Partial<ArtifactPagesState>) => store.set({ ...store.read(), ...next });
  /** Counts the first pages. A page that was asked for before the latest one is dropped. */
  let epoch = 0;
  /** A page that was under way during a deletion still lists the row. */
  const removed = new Set<string>();
  const kept = (items: ListedArtifact[]) => items.filter(({ id }) => !removed.has(id));

  return {
    read: store.read,
    subscribe: store.subscribe,

    /** Loads the first page anew. Rows that are there stay, also when that fails. */
    async refresh() {
      const own = ++epoch;
      change({ loadError: null, more: "idle" });
      try {
        const { items, nextCursor } = await listSpaceArtifacts({ botId, limit: PAGE_SIZE });
        if (own !== epoch) return;
        epoch += 1; // a further page asked for meanwhile continues the old rows
        change({ items: kept(items), cursor: nextCursor, more: "idle" });
      } catch (error) {
        if (own !== epoch || store.read().items) return;
        change({ loadError: errorText(error, t("Could not load artifacts.")) });
      }
    },

    async loadMore() {
      const { cursor, more } = store.read();
      if (cursor === null || more === "loading") return;
      const own = epoch;
      change({ more: "loading" });
      try {
        const page = await listSpaceArtifacts({ botId, cursor, limit: PAGE_SIZE });
        if (own !== epoch) return;
        const items = kept([...(store.read().items ?? []), ...page.items]);
        // A server that answers with the same cursor would keep a search going for ever.
        change({
          items,
          cursor: page.nextCursor === cursor ? null : page.nextCursor,
          more: "idle",
        });
      } catch {
        if (own === epoch) change({ more: "failed" });
      }
    },

    /** Lets a search go on after a page has failed. */
    forgetFailure() {
      if (store.read().more === "failed") change({ more: "idle" });
    },

    remove(id: string) {
      removed.add(id);
      const { items } = store.read();
      change({ items: items && kept(items) });
    },
  };
}
