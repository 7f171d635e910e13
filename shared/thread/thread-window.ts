import type { ThreadMessagePage } from "#contract/messages/message.ts";
import { durableSeq, durableSeqs, lowestSeq } from "./history.ts";
import type { LoadedMessage, LoadedThread } from "./loaded-thread.ts";

/**
 * A stretch of older messages around a message that someone jumped to, merged into the snapshot.
 * It grows downwards until it joins the newest messages.
 */
export interface ThreadWindow {
  snapshot: LoadedThread;
  /** The window is complete up to here; null when nothing is missing below it. */
  newerCursor: number | null;
}

/** Numbers count events too, so a number that no message has may be a gap or nothing at all. */
type Coverage = number | null | undefined;

function highestSeq(messages: readonly LoadedMessage[]): number | undefined {
  return durableSeqs(messages).reduce<number | undefined>(
    (highest, seq) => Math.max(highest ?? seq, seq),
    undefined,
  );
}

const place = ({ seq }: LoadedMessage) => seq ?? Infinity;

function withPage(messages: readonly LoadedMessage[], page: ThreadMessagePage): LoadedMessage[] {
  const inPage = new Set(page.messages.map(({ id }) => id));
  const merged = messages.filter(({ id }) => !inPage.has(id)).concat(page.messages);
  merged.sort((one, other) => (place(one) === place(other) ? 0 : place(one) - place(other)));
  return merged;
}

export function openThreadWindow(snapshot: LoadedThread, page: ThreadMessagePage): ThreadWindow {
  if (snapshot.threadId !== page.threadId) return { snapshot, newerCursor: null };
  const messages = withPage(snapshot.messages, page);
  const pageTop = highestSeq(page.messages) ?? Infinity;
  const next = lowestSeq(messages.filter((message) => (durableSeq(message) ?? -1) > pageTop));
  return {
    snapshot: { ...snapshot, messages, olderCursor: page.olderCursor },
    newerCursor: next !== undefined && next > pageTop + 1 ? pageTop : null,
  };
}

/** A page that touches the cursor vouches for every number up to its own end. */
export function overlappingPageCoverage(page: ThreadMessagePage, cursor: number): number | null {
  const highest = highestSeq(page.messages) ?? cursor;
  const lowest = lowestSeq(page.messages) ?? cursor;
  return highest > cursor && lowest <= cursor + 1 ? highest : null;
}

/** The last message that follows the cursor without a gap, or null when there is none to the end. */
export function forwardCursor(
  messages: readonly LoadedMessage[],
  cursor: number,
  coverage: Coverage,
): number | null {
  const above = durableSeqs(messages).filter((seq) => seq > cursor);
  above.sort((one, other) => one - other);
  let reached = cursor;
  for (const seq of above) {
    if (seq > reached + 1 && (coverage == null || seq - 1 > coverage)) return reached;
    reached = seq;
  }
  return null;
}

export function appendNewerThreadPage(
  snapshot: LoadedThread,
  newerCursor: number,
  page: ThreadMessagePage,
  coverage?: number | null,
): ThreadWindow {
  if (snapshot.threadId !== page.threadId) return { snapshot, newerCursor };
  const isNews = (highestSeq(page.messages) ?? newerCursor) > newerCursor;
  const grown = isNews ? { ...snapshot, messages: withPage(snapshot.messages, page) } : snapshot;
  const covered = coverage ?? overlappingPageCoverage(page, newerCursor);
  return {
    snapshot: grown,
    newerCursor: forwardCursor(grown.messages, newerCursor, covered),
  };
}

export interface PageProbe {
  /** The number around which the page was asked for. */
  probe: number;
  newerCursor: number;
  /** What `appendNewerThreadPage` made of it. */
  nextCursor?: number | null;
  reportedCoverage?: Coverage;
  carriedCoverage?: Coverage;
}

/** Where to ask for the next newer page. Stalled: asking again would bring the same page. */
export function forwardProbeAfterPage(page: PageProbe): {
  probe?: number;
  coverage?: number;
  stalled: boolean;
} {
  const { probe, newerCursor, nextCursor, reportedCoverage, carriedCoverage } = page;
  const coverage =
    reportedCoverage == null
      ? undefined
      : Math.max(carriedCoverage ?? reportedCoverage, reportedCoverage);
  if (nextCursor == null) return { coverage, stalled: false };
  const moved = nextCursor !== newerCursor;
  const next = (coverage ?? (moved ? nextCursor : probe - 1)) + 1;
  return moved || next > probe
    ? { probe: next, coverage, stalled: false }
    : { coverage, stalled: true };
}

/** While a window is open, what lies below its gap stays hidden. */
export function threadWindowMessages(
  messages: LoadedMessage[],
  newerCursor: number | null,
): LoadedMessage[] {
  if (newerCursor === null) return messages;
  return messages.filter((message) => (durableSeq(message) ?? Infinity) <= newerCursor);
}

/** Back to the newest messages. The older pages start again right above them. */
export function leaveThreadWindow(
  snapshot: LoadedThread,
  newerCursor: number | null,
): LoadedThread {
  if (newerCursor === null) return snapshot;
  const messages = snapshot.messages.filter(
    (message) => (durableSeq(message) ?? Infinity) > newerCursor,
  );
  return { ...snapshot, messages, olderCursor: lowestSeq(messages) ?? newerCursor + 1 };
}
