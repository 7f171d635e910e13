import { hashKey, queryOptions } from "@tanstack/react-query";
import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { currentSession, noteSession } from "#client/session/note-session.ts";
import { fetchFresh, queryClient, queryIn, writeSaved } from "#client/stores/queries.ts";
import type { Routine } from "#contract/work/routines.ts";
import { abortableDelay } from "#shared/net/cancellation.ts";
import { createQueuedSave, type QueuedSave } from "#ui/saving/queued-save.ts";

export const ROUTINES_RETRY_MS = 1000;

/** By the hash of a list's key: how many writes are in flight, and whether a reload waits for them. */
const writes = new Map<string, { count: number; isReloadDue: boolean }>();

interface RunningSave {
  queue: QueuedSave<boolean>;
  onError: (error: unknown) => void;
}

/** By list and routine, while a switch is being saved. */
const saves = new Map<string, RunningSave>();

/** A failed read is tried once more. */
export function routinesQuery(botId: string, session = currentSession()) {
  const { queryKey, queryFn } = queryIn(session, "routines/list", { botId });
  return queryOptions({
    queryKey,
    async queryFn(context): Promise<Routine[]> {
      try {
        return await queryFn!(context);
      } catch {
        await abortableDelay(ROUTINES_RETRY_MS, context.signal);
        if (context.signal.aborted) throw context.signal.reason;
        return queryFn!(context);
      }
    },
  });
}

export function oldestFirst(routines: readonly Routine[]): Routine[] {
  return routines.toSorted((a, b) => {
    const gap = Date.parse(a.createdAt) - Date.parse(b.createdAt);
    return gap === 0 || Number.isNaN(gap) ? a.id.localeCompare(b.id) : gap;
  });
}

/** A bot's list at the server, in the session and in the space of this moment. */
function listOf(botId: string) {
  const { queryKey } = routinesQuery(botId);
  const hash = hashKey(queryKey);
  const isCurrent = () => hashKey(routinesQuery(botId).queryKey) === hash;
  return {
    queryKey,
    hash,
    change: (edit: (routines: Routine[]) => Routine[]) =>
      writeSaved<Routine[]>(queryClient, queryKey, (routines) => routines && edit(routines)),
    beginWrite() {
      const running = writes.get(hash) ?? { count: 0, isReloadDue: false };
      running.count += 1;
      writes.set(hash, running);
    },
    endWrite() {
      const running = writes.get(hash);
      if (!running) return;
      running.count -= 1;
      if (running.count > 0) return;
      writes.delete(hash);
      if (running.isReloadDue && isCurrent()) void loadBotRoutines(botId);
    },
  };
}

/** Never fails: the cache keeps a failure as the list's error. */
export async function loadBotRoutines(botId: string): Promise<void> {
  const query = routinesQuery(botId);
  const running = writes.get(hashKey(query.queryKey));
  // An answer that the server reads before it has the write would put the old value back.
  if (running) running.isReloadDue = true;
  else await fetchFresh(queryClient, query, { reuse: true }).catch(() => {});
}

/** Shows the new value at once, and the saved one again when the server refuses it. */
export function setRoutineActive(
  botId: string,
  routine: Pick<Routine, "id" | "active">,
  active: boolean,
  onError: (error: unknown) => void,
): void {
  const list = listOf(botId);
  const key = `${list.hash}\n${routine.id}`;
  const running = saves.get(key);
  if (running) {
    running.onError = onError;
    running.queue.update(active);
    return;
  }

  // Another space may be selected by the time a switch is sent that had to wait for another one.
  const isSameSession = noteSession();
  const context = captureApiRequestContext();
  context.catch(() => {}); // reported by the save that waits for it
  const change = (edit: (cached: Routine) => Routine) =>
    list.change((routines) => routines.map((each) => (each.id === routine.id ? edit(each) : each)));
  const queue = createQueuedSave(routine.active, {
    onChange: (value) => void change((cached) => ({ ...cached, active: value })),
    async save(value) {
      const requestContext = await context;
      if (!isSameSession()) return;
      const input = { routineId: routine.id, active: value };
      const saved = await rpc("routines/update", input, { requestContext });
      // The switch may have been pressed again meanwhile.
      await change((cached) => ({ ...cached, ...saved, active: cached.active }));
    },
    onSavingChange(isSaving) {
      if (isSaving) {
        list.beginWrite();
      } else {
        saves.delete(key);
        list.endWrite();
      }
    },
    onError(error) {
      if (isSameSession()) saves.get(key)?.onError(error);
    },
  });
  saves.set(key, { queue, onError });
  queue.update(active);
}

/** The row goes when the server has confirmed. */
export async function removeBotRoutine(botId: string, routineId: string): Promise<void> {
  const list = listOf(botId);
  const context = captureApiRequestContext();
  context.catch(() => {}); // reported below, where it is awaited
  list.beginWrite();
  try {
    await queryClient.cancelQueries({ queryKey: list.queryKey, exact: true });
    const requestContext = await context;
    await rpc("routines/remove", { routineId }, { requestContext });
    await list.change((routines) => routines.filter(({ id }) => id !== routineId));
  } finally {
    list.endWrite();
  }
}
