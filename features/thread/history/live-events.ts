import { notifyChatNews } from "#client/stores/chat-news.ts";
import { applyMobileThreadEvent } from "#client/thread/thread-events.ts";
import type { LoadedThread, ThreadEvent } from "#shared/thread/loaded-thread.ts";
import { payloadRole } from "#shared/thread/payload.ts";
import { isRunTerminalEvent } from "#shared/thread/run-events.ts";
import { closeThreadWindow } from "./close-window.ts";
import type { ThreadSync } from "./sync-context.ts";
import type { ThreadHistory } from "./types.ts";

/** A refresh may have brought the thread further than its events have come. */
const holdsEvent = (thread: LoadedThread | null, { seq = Infinity }: ThreadEvent) =>
  seq <= (thread?.cursor ?? -Infinity);

export const withEvent = (thread: LoadedThread, event: ThreadEvent): LoadedThread =>
  holdsEvent(thread, event) ? thread : applyMobileThreadEvent(thread, event);

export function foldEvent(history: ThreadHistory, event: ThreadEvent): void {
  const thread = history.snapRef.current;
  if (holdsEvent(thread, event)) return;
  if (event.type === "thread.cleared") {
    closeThreadWindow(history);
    history.historyEpoch.current += 1;
  }
  const next = applyMobileThreadEvent(thread, event);
  if (next && next !== thread) history.commitWithFrame(next);
}

/** Events come in bunches: what several of them ask for is done once. */
function onceForAll(act: () => void) {
  let isWaiting = false;
  return () => {
    if (isWaiting) return;
    isWaiting = true;
    queueMicrotask(() => {
      isWaiting = false;
      act();
    });
  };
}

/** Who is in the thread, under which name, and whether it is still there. */
const tellsOfMembers = new Set(["bot.updated", "bot.deleted", "group.updated"]);

/** Besides the end of a run. A bot's message shows there as soon as it counts as read. */
const shownInLists = new Set(["thread.message.created", "thread.cleared", "run.waiting_input"]);

/** Sees to what an event asks for besides its place in the thread. */
export function createEventDuties({ latest }: ThreadSync, refresh: () => void) {
  const refreshBots = onceForAll(() => latest().refreshMentionBots());
  const refreshSoon = onceForAll(refresh);
  const markRead = onceForAll(() => {
    latest().readVisibleTarget.current = null;
    latest().markReadIfVisible();
  });
  return ({ type, payload = {} }: ThreadEvent) => {
    const isEnd = isRunTerminalEvent({ type });
    const mayChangeMembers = tellsOfMembers.has(type);
    if (isEnd || mayChangeMembers) refreshBots();
    if (type === "thread.message.created" && payloadRole(payload) === "bot") markRead();
    else if (isEnd || shownInLists.has(type)) notifyChatNews();
    if (isEnd || mayChangeMembers || type === "run.waiting_input") refreshSoon();
  };
}

/** For events that a refresh has stood in for: any of them may have been a reply. */
export function seeToSkippedEvents({ latest }: ThreadSync): void {
  latest().refreshMentionBots();
  latest().readVisibleTarget.current = null;
  latest().markReadIfVisible();
}
