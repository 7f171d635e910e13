import { dateFormat } from "../runs/format-date.ts";
import { isDurableMessage } from "./live-messages.ts";
import type { LoadedMessage } from "./loaded-thread.ts";

const PAUSE_MS = 15 * 60_000;
const DAY_MS = 24 * 60 * 60_000;

/** Days of the device's calendar, so that midnight counts and a change of the clock doesn't. */
function calendarDay(time: Date): number {
  return Date.UTC(time.getFullYear(), time.getMonth(), time.getDate()) / DAY_MS;
}

function isOtherDay(at: number, before: number): boolean {
  // In every time zone midnight begins a quarter of an hour, which is much faster to compare.
  if (Math.floor(at / PAUSE_MS) === Math.floor(before / PAUSE_MS)) return false;
  return calendarDay(new Date(at)) !== calendarDay(new Date(before));
}

function followsPause(at: number, before: number | undefined): boolean {
  if (Number.isNaN(at)) return false;
  if (before === undefined) return true;
  return !Number.isNaN(before) && (at - before >= PAUSE_MS || isOtherDay(at, before));
}

/** Whether a message's time is told: for the first one, on a new day and after a pause. */
export function needsTimeSeparator(time: string, previous?: string): boolean {
  return followsPause(Date.parse(time), previous ? Date.parse(previous) : undefined);
}

type DatedMessage = Pick<LoadedMessage, "id" | "createdAt">;

/** Kept for each message: the transcript is gone through again with every piece of a reply. */
const knownTimes = new WeakMap<DatedMessage, number>();

function timeOf(message: DatedMessage, createdAt: string): number {
  const time = knownTimes.get(message) ?? Date.parse(createdAt);
  knownTimes.set(message, time);
  return time;
}

export function timeSeparatorIds(messages: readonly DatedMessage[]): Set<string> {
  const ids = new Set<string>();
  let before: number | undefined;
  for (const message of messages) {
    if (!message.createdAt) continue;
    const at = timeOf(message, message.createdAt);
    if (followsPause(at, before)) ids.add(message.id);
    before = at;
  }
  return ids;
}

/** Undefined when the device doesn't know the locale. */
function inLocale(time: Date, locale: string, options: Intl.DateTimeFormatOptions) {
  try {
    return dateFormat(locale, options).format(time);
  } catch {
    return undefined;
  }
}

const twoDigits = (value: number) => String(value).padStart(2, "0");
const plainClock = (time: Date) => `${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;
const plainDate = (time: Date) =>
  `${time.getFullYear()}-${twoDigits(time.getMonth() + 1)}-${twoDigits(time.getDate())}`;

const CLOCK = { hour: "numeric", minute: "2-digit" } as const;

export function formatTimeSeparator(
  time: string,
  locale: string,
  labels: { today: string; yesterday: string },
  now = new Date(),
): string {
  const at = new Date(time);
  if (Number.isNaN(at.getTime())) return "";
  const days = calendarDay(now) - calendarDay(at);
  if (days < 0 || days > 6) {
    const isThisYear = at.getFullYear() === now.getFullYear();
    const year = isThisYear ? {} : { year: "numeric" as const };
    const date = { month: "short", day: "numeric", ...year, ...CLOCK } as const;
    return inLocale(at, locale, date) ?? `${plainDate(at)} ${plainClock(at)}`;
  }
  const weekday = () => inLocale(at, locale, { weekday: "long" }) ?? plainDate(at);
  const day = [labels.today, labels.yesterday][days] ?? weekday();
  return `${day} ${inLocale(at, locale, CLOCK) ?? plainClock(at)}`;
}

/** The first message that the reader hasn't seen, when it is loaded and something stands above. */
export function unreadDividerMessageId(
  messages: readonly Pick<LoadedMessage, "id" | "role" | "seq">[],
  readSeq: number | null,
  olderCursor: number | null,
): string | null {
  if (readSeq === null || (olderCursor !== null && olderCursor > readSeq + 1)) return null;
  const first = messages.findIndex(({ role, seq = -1 }) => role === "bot" && seq > readSeq);
  return first === 0 && olderCursor === null ? null : (messages[first]?.id ?? null);
}

export function voiceChatHoldsMessage(
  group: { messages: readonly Pick<LoadedMessage, "id">[] },
  id: string | null,
): boolean {
  return id !== null && group.messages.some((message) => message.id === id);
}

export function canMarkMessageUnread(message: Pick<LoadedMessage, "id">): boolean {
  return isDurableMessage(message);
}

/** Up to where a thread was read when the reader came to it. */
export interface ReadBoundary {
  /** Counts how often the reader came to a thread. */
  visit: number;
  seq: number | null;
}

/** The first answer of a visit counts: the divider doesn't move under the reader's eyes. */
export function settleReadBoundary(
  current: ReadBoundary | undefined,
  visit: number,
  reported: ReadBoundary,
): ReadBoundary | undefined {
  return reported.visit === visit && current?.visit !== visit ? reported : current;
}

/** Keeps the state that the screen has already drawn, unless something that it shows changed. */
export function reconcileThreadScrollState<State extends { detached: boolean; unread: boolean }>(
  previous: State,
  next: State,
): State {
  const isSame = next.detached === previous.detached && next.unread === previous.unread;
  return isSame ? previous : next;
}
