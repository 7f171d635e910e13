import { createRefreshCoalescer } from "#shared/net/refresh-coalescer.ts";
import type { InboxStore } from "./inbox-store.ts";
import { loadInbox } from "./load-inbox.ts";

const FIRST_PAUSE_MS = 500;
/** After this long a failure doesn't count any more: the server isn't being pressed. */
const LONGEST_PAUSE_MS = 15_000;

interface LoadRequests {
  ask: () => Promise<boolean | undefined>;
  hurry: () => void;
}

const requests = new WeakMap<InboxStore, LoadRequests>();

const requestsOf = (store: InboxStore): LoadRequests => {
  const known = requests.get(store) ?? createLoadRequests(store);
  requests.set(store, known);
  return known;
};

/**
 * Whatever wants the inbox up to date asks here. Requests that come together share one load, and
 * after failures in a row the next one waits. The result is that of `loadInbox`.
 */
export const askForLoad = (store: InboxStore): Promise<boolean | undefined> =>
  requestsOf(store).ask();

/** For a person who waits: a new load begins now, whether the one before it is pausing or hangs. */
export const hurryLoad = (store: InboxStore): void => requestsOf(store).hurry();

function createLoadRequests(store: InboxStore): LoadRequests {
  let failures = 0;
  let endedAt = 0;
  let outcome: boolean | undefined;
  let endPause: (() => void) | undefined;
  let overtake: (() => void) | undefined;

  async function pause() {
    const sinceLast = Date.now() - endedAt;
    if (sinceLast >= LONGEST_PAUSE_MS) failures = 0;
    if (failures === 0) return;
    const left = Math.min(FIRST_PAUSE_MS * 2 ** failures, LONGEST_PAUSE_MS) - sinceLast;
    await new Promise<void>((resolve) => {
      endPause = resolve;
      setTimeout(resolve, left);
    });
  }

  async function load() {
    await pause();
    const overtaken = new Promise<"overtaken">((resolve) => {
      overtake = () => resolve("overtaken");
    });
    const result = await Promise.race([loadInbox(store), overtaken]);
    overtake = undefined;
    if (result === "overtaken") return;
    outcome = result;
    failures = store.read().failure ? failures + 1 : 0;
    endedAt = Date.now();
  }
  // Whoever has changed a chat asks a moment after the news of that change has asked.
  const loads = createRefreshCoalescer(load, () => new Promise((resolve) => setTimeout(resolve)));

  return {
    async ask() {
      await loads.invalidate();
      return outcome;
    },
    hurry() {
      failures = 0;
      endPause?.();
      if (!overtake) return;
      void loads.invalidate();
      overtake();
    },
  };
}
