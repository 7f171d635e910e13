/*
 * Keeps the state of the runs in each thread that a source feeds, and publishes one activity per
 * bot computed from all those threads. A snapshot replaces a thread's runs, an event changes one
 * run, and both count only when their number is ahead of the thread's cursor. The result is then
 * computed anew, and listeners are called only if it differs for some bot. A thread is dropped
 * when its last owner is reset, or when everything is cleared.
 */
import type { ThreadSnapshot } from "#contract/messages/message.ts";
import { isActive, isBackgroundRunTrigger } from "../runs/run-status.ts";
import { createListeners } from "../state/listeners.ts";
import {
  type ActivityEvent,
  initialLogoAvatarSignals,
  type LogoAvatarActivity,
  logoAvatarStatusActivity,
  reduceLogoAvatarSignals,
} from "./activity.ts";
import { activityByBot, dropOlderFinished, type ThreadActivity } from "./bot-activity.ts";
import type { LoadedRun } from "./loaded-thread.ts";

export type ActivitySnapshot = Pick<ThreadSnapshot, "threadId" | "cursor" | "botId"> & {
  run: ActivityRun | null;
  activeRuns?: ActivityRun[];
};
type ActivityRun = LoadedRun & Required<Pick<LoadedRun, "botId">>;

/** One activity for each bot, from all its runs in the threads that some source feeds. */
export interface LogoAvatarActivityStore {
  subscribe: (listener: () => void) => () => void;
  getActivity: (botId: string, fallbackStatus?: string) => LogoAvatarActivity;
  hydrate: (source: string, snapshot: ActivitySnapshot) => void;
  reconcile: (snapshot: ActivitySnapshot) => void;
  apply: (source: string, event: ActivityEvent) => void;
  resetSource: (source: string) => void;
  clear: () => void;
}

interface ThreadRecord extends ThreadActivity {
  cursor: number;
  owners: Set<string>;
}

export function createLogoAvatarActivityStore(): LogoAvatarActivityStore {
  const threads = new Map<string, ThreadRecord>();
  const { subscribe, notify } = createListeners();
  let published = new Map<string, LogoAvatarActivity>();
  let stamp = 0;

  // Equal sizes plus a match for each new entry prove both maps equal, so the old map stays and
  // nobody is called.
  function publish() {
    const next = activityByBot(threads.values());
    const isSame =
      next.size === published.size &&
      [...next].every(([botId, activity]) => published.get(botId) === activity);
    if (isSame) return;
    published = next;
    notify();
  }

  function ownedThread(source: string, threadId: string): ThreadRecord {
    const thread = threads.get(threadId) ?? {
      cursor: -1,
      owners: new Set(),
      runs: new Map(),
      idleBots: new Set(),
    };
    thread.owners.add(source);
    threads.set(threadId, thread);
    return thread;
  }

  function project(thread: ThreadRecord, snapshot: ActivitySnapshot) {
    const { cursor, botId, run, activeRuns = [] } = snapshot;
    if (cursor <= thread.cursor) return;
    thread.cursor = cursor;
    thread.idleBots = new Set(botId ? [botId] : []);
    thread.runs.clear();
    // A run that also stands in activeRuns is set twice under its id, and the later entry wins.
    for (const { id, botId: runBotId, status, trigger } of run
      ? [run, ...activeRuns]
      : activeRuns) {
      const background = isBackgroundRunTrigger(trigger);
      const signals = {
        ...initialLogoAvatarSignals(runBotId),
        runId: id,
        status,
        cursor,
        background,
      };
      thread.runs.set(id, { signals, stamp: (stamp += 1) });
    }
    publish();
  }

  function applyToRun(thread: ThreadRecord, event: ActivityEvent) {
    const { botId, runId } = event;
    if (!botId || !runId) return;
    const known = thread.runs.get(runId)?.signals;
    // A run unknown here can begin only with its start; a later event alone doesn't tell enough
    // about it.
    if (!known && event.type !== "run.started") return;
    const before = known ?? initialLogoAvatarSignals(botId);
    const signals = reduceLogoAvatarSignals(before, event);
    // The reducer hands back the same object when the event didn't count, so no new stamp is
    // given.
    if (signals === before) return;
    thread.idleBots.delete(botId);
    thread.runs.set(runId, { signals, stamp: (stamp += 1) });
    if (!isActive(signals.status)) dropOlderFinished(thread.runs, signals);
    publish();
  }

  function becomeIdle(thread: ThreadRecord, botId?: string) {
    // The bots must be collected before the runs are cleared, since only the runs name them.
    for (const { signals } of thread.runs.values()) thread.idleBots.add(signals.botId);
    if (botId) thread.idleBots.add(botId);
    thread.runs.clear();
    publish();
  }

  return {
    subscribe,
    // The fallback serves only bots of which nothing is published. A bot known to be idle stays
    // idle even if the fallback says "running".
    getActivity: (botId, fallbackStatus) =>
      published.get(botId) ?? logoAvatarStatusActivity(fallbackStatus),
    hydrate: (source, snapshot) => project(ownedThread(source, snapshot.threadId), snapshot),
    reconcile(snapshot) {
      const thread = threads.get(snapshot.threadId);
      // Takes no ownership, so it can't create a thread that no source would ever release.
      if (thread) project(thread, snapshot);
    },
    apply(source, event) {
      // Leaves before the source becomes an owner and before the cursor moves.
      if (event.type === "heartbeat") return;
      const thread = ownedThread(source, event.threadId);
      if (event.seq <= thread.cursor) return;
      // Moves even if no run changes, so a snapshot taken at or before this event is ignored
      // afterwards.
      thread.cursor = event.seq;
      if (event.type === "thread.cleared") becomeIdle(thread, event.botId);
      else applyToRun(thread, event);
    },
    resetSource(source) {
      for (const [threadId, { owners }] of threads) {
        // The delete is true only for a source that did own the thread. Removing entries while a
        // Map is iterated is allowed.
        if (owners.delete(source) && owners.size === 0) threads.delete(threadId);
      }
      publish();
    },
    clear() {
      threads.clear();
      publish();
    },
  };
}
