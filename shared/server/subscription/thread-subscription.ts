import {
  createEventDelivery,
  type EventReceiver,
  type StreamEvent,
  type ThreadPosition,
} from "./event-delivery.ts";
import { readStream } from "./read-stream.ts";
import { createRetries, doubled, FIRST_BACK_OFF_MS, type Retries } from "./retries.ts";

export { IDLE_TIMEOUT_MS } from "./read-stream.ts";

export interface ThreadSubscription<Head, Event> extends EventReceiver<Head, Event> {
  signal: AbortSignal;
  loadInitial: () => Promise<Head | null | undefined>;
  /** Repeated for as long as there is no head. */
  loadHead: () => Promise<Head | null | undefined>;
  /** Reloads the caller's snapshot. */
  refresh: () => Promise<unknown>;
  /** Opens the stream of the events after the cursor. It may be an `async function*`. */
  subscribe: (
    cursor: number,
    signal: AbortSignal,
  ) => Promise<AsyncIterable<Event>> | AsyncIterable<Event>;
}

async function findHead<Head, Event>(
  subscription: ThreadSubscription<Head, Event>,
  retries: Retries,
  stopped: AbortSignal,
): Promise<Head | null | undefined> {
  let head = await retries.load(() => subscription.loadInitial(), stopped);
  for (
    let backOff = FIRST_BACK_OFF_MS;
    head == null && !stopped.aborted;
    backOff = doubled(backOff)
  ) {
    head = await retries.load(() => subscription.loadHead(), stopped);
    if (head == null) await retries.wait(backOff, stopped);
  }
  return head;
}

async function follow<Head extends ThreadPosition, Event extends StreamEvent>(
  subscription: ThreadSubscription<Head, Event>,
  head: Head,
  retries: Retries,
  stopped: AbortSignal,
) {
  const delivery = createEventDelivery(head, subscription);
  const recovery = new AbortController();
  /** The open stream, or the refresh and the wait between two streams. */
  let inFlight = new AbortController();
  let backOff = FIRST_BACK_OFF_MS;

  function interrupt(reason?: unknown) {
    inFlight.abort(reason);
    recovery.abort(reason);
  }

  async function refresh(signal: AbortSignal) {
    await retries.load(() => subscription.refresh(), signal);
    if (!signal.aborted && delivery.beginReplay()) interrupt();
  }

  async function recover() {
    let pause = FIRST_BACK_OFF_MS;
    while (!recovery.signal.aborted && (await retries.wait(pause, recovery.signal))) {
      await refresh(recovery.signal);
      pause = doubled(pause);
    }
  }

  function take(event: Event) {
    backOff = FIRST_BACK_OFF_MS;
    if (event.type !== "heartbeat") delivery.deliver(event);
  }

  async function attempt() {
    // A recovery that succeeds meanwhile ends the attempt: the replay starts without a wait.
    const wasBehind = delivery.isBehind();
    const isOver = () => stopped.aborted || delivery.isBehind() !== wasBehind;
    inFlight = new AbortController();
    const open = async (signal: AbortSignal) => subscription.subscribe(delivery.cursor(), signal);
    await readStream(open, inFlight, take).catch(retries.note);
    if (isOver()) return;
    inFlight = new AbortController();
    await refresh(inFlight.signal);
    if (isOver()) return;
    if (await retries.wait(backOff, inFlight.signal)) backOff = doubled(backOff);
  }

  stopped.addEventListener("abort", () => interrupt(stopped.reason), { once: true });
  const recovering = delivery.isBehind() ? recover() : undefined;
  while (!stopped.aborted) await attempt();
  await recovering;
}

/**
 * Keeps a client's view of one thread live over any transport. It resolves when the signal aborts,
 * or after a failure that no retry can mend. The app's own screens don't use it: they follow a
 * thread by the rules in client/.
 */
export async function runThreadSubscription<Head extends ThreadPosition, Event extends StreamEvent>(
  subscription: ThreadSubscription<Head, Event>,
): Promise<void> {
  const { signal } = subscription;
  if (signal.aborted) return;
  const running = new AbortController();
  const stop = () => running.abort(signal.reason);
  signal.addEventListener("abort", stop, { once: true });
  try {
    const retries = createRetries(stop);
    const head = await findHead(subscription, retries, running.signal);
    if (head && !running.signal.aborted) await follow(subscription, head, retries, running.signal);
  } finally {
    stop();
    signal.removeEventListener("abort", stop);
  }
}
