/*
 * Holds the list of jobs and the id of the open sheet in one snapshot, which a poll refreshes and
 * which start and dismiss change directly once the server has answered. Each poll schedules the
 * next through a single shared timer. Two turn counters judge late answers: one discards what
 * belongs to an ended watch, the other a list requested before a start or dismissal.
 */
import type { ComputerUpdate } from "#contract/computers/computer.ts";
import { isRetryableError, retryDelayMs } from "../net/failures.ts";
import { createListeners } from "../state/listeners.ts";
import { createTurns } from "../state/turns.ts";

const BUSY_POLL_MS = 1500;
const IDLE_POLL_MS = 15_000;

export interface ComputerUpdateCalls {
  list: () => Promise<ComputerUpdate[]>;
  start: (botId: string, action: ComputerUpdate["action"]) => Promise<ComputerUpdate>;
  dismiss: (id: string) => Promise<unknown>;
}

export interface ComputerUpdatesSnapshot {
  updates: ComputerUpdate[];
  /** The job whose sheet is open. */
  openId: string | null;
}

export const computerUpdateNeedsAttention = ({ status }: ComputerUpdate): boolean =>
  status === "failed" || status === "interrupted";

/** Follows the server's jobs that update or recover computers. */
export function createComputerUpdates(calls: ComputerUpdateCalls) {
  const { subscribe, notify } = createListeners();
  const watches = createTurns();
  /** A list that was asked for before a job was started or dismissed would undo that. */
  const changes = createTurns();
  let snapshot: ComputerUpdatesSnapshot = { updates: [], openId: null };
  let timer: ReturnType<typeof setTimeout> | undefined;

  function show(updates: ComputerUpdate[], openId = snapshot.openId) {
    // The sheet stays open only while its job is listed, so a job that vanishes from the list also
    // closes its sheet.
    snapshot = { updates, openId: updates.some(({ id }) => id === openId) ? openId : null };
    notify();
  }

  const without = (id: string) => snapshot.updates.filter((update) => update.id !== id);

  function pollIn(delay: number, isWatching: () => boolean) {
    clearTimeout(timer);
    timer = setTimeout(() => void poll(isWatching), delay);
  }

  async function poll(isWatching: () => boolean) {
    // Has to be noted before the request goes out; a change made while it is under way then makes
    // the answer stale.
    const isUnchanged = changes.note();
    let failure: unknown;
    try {
      const updates = await calls.list();
      // An unchanged list keeps the same snapshot object, and subscribers aren't notified.
      const isNews = JSON.stringify(updates) !== JSON.stringify(snapshot.updates);
      if (isWatching() && isUnchanged() && isNews) show(updates);
    } catch (error) {
      failure = error;
    }
    if (!isWatching()) return;
    // A start during this request may have set the timer. Clearing it here matters for the return
    // below, which would otherwise leave that poll scheduled.
    clearTimeout(timer);
    // After a success `failure` is undefined, which passes this check and keeps the loop going. An
    // error that isn't retryable ends it.
    if (!isRetryableError(failure)) return;
    // Read after `show`, so the pace already follows the new list.
    const pace = snapshot.updates.length > 0 ? BUSY_POLL_MS : IDLE_POLL_MS;
    pollIn(retryDelayMs(failure, pace), isWatching);
  }

  return {
    subscribe,
    getSnapshot: () => snapshot,
    /** Polls from now on. The function returned stops that, and forgets the jobs. */
    watch() {
      void poll(watches.begin());
      return () => {
        watches.cancel();
        clearTimeout(timer);
        snapshot = { updates: [], openId: null };
      };
    },
    open: (id: string | null) => show(snapshot.updates, id),
    async start(botId: string, action: ComputerUpdate["action"] = "update") {
      const isWatching = watches.note();
      const started = await calls.start(botId, action);
      if (!isWatching()) return;
      // Discards a list that is still under way, since it may lack the job just started.
      changes.cancel();
      // An entry with the same id is replaced, so a job that was already listed doesn't appear
      // twice.
      show([started, ...without(started.id)], started.id);
      // Replaces the pending wait, which could be up to 15 seconds when no job was listed.
      pollIn(BUSY_POLL_MS, isWatching);
    },
    async dismiss(id: string) {
      const isWatching = watches.note();
      await calls.dismiss(id);
      if (!isWatching()) return;
      changes.cancel();
      show(without(id));
    },
  };
}
