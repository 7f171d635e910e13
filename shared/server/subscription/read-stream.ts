import { withAbort } from "../../net/cancellation.ts";

/** The longest wait for a stream's next item. A server sends heartbeats more often. */
export const IDLE_TIMEOUT_MS = 45_000;

async function close(items: AsyncIterator<unknown>) {
  try {
    await items.return?.();
  } catch {
    // The stream is given up, and its failure to close changes nothing.
  }
}

/** Hands over each item until the stream ends, falls silent or is aborted, and aborts it then. */
export async function readStream<Item>(
  open: (signal: AbortSignal) => Promise<AsyncIterable<Item>>,
  stream: AbortController,
  take: (item: Item) => void,
): Promise<void> {
  const { signal } = stream;
  let items: AsyncIterator<Item> | undefined;
  let idle: ReturnType<typeof setTimeout> | undefined;
  try {
    const sequence = await withAbort(open(signal), signal);
    if (signal.aborted) return;
    items = sequence[Symbol.asyncIterator]();
    while (!signal.aborted) {
      idle = setTimeout(() => stream.abort(), IDLE_TIMEOUT_MS);
      const next = await withAbort(items.next(), signal);
      clearTimeout(idle);
      if (next.done || signal.aborted) return;
      take(next.value);
    }
  } catch (failure) {
    if (!signal.aborted) throw failure;
  } finally {
    clearTimeout(idle);
    stream.abort();
    // A generator's return() waits for its pending next(), so awaiting it could hang for ever.
    if (items) void close(items);
  }
}
