/*
 * Decides from status and age when waiting work deserves a notice or an end, and supplies the
 * texts for both. An age from stuckWorkAgeMs goes into stuckWorkAction, which weighs the age and
 * an earlier notice but not the status, so that has to be checked separately. The functions that
 * turn a status into text share one table; for a status outside it they return undefined or, for
 * the stop notification, leave out the body.
 */
import type { RunStatus } from "#contract/primitives.ts";
import { displayName } from "../text/display-names.ts";

/**
 * The type and the required keys of `texts` both follow from this list, so a status added here
 * doesn't type-check until it has its texts.
 */
export const STUCK_WORK_STATUSES = ["queued", "waiting_input", "waiting_takeover"] as const;
export type StuckWorkStatus = (typeof STUCK_WORK_STATUSES)[number];

const hour = 60 * 60 * 1000;
export const STUCK_WORK_NOTIFY_AFTER_MS = 4 * hour;
export const STUCK_WORK_EXPIRE_AFTER_MS = 24 * hour;

/** How long a run pauses for someone at its screen, and when such a pause counts as forgotten. */
export const TAKEOVER_PAUSE_WAIT_MS = 5 * 60 * 1000;
export const TAKEOVER_PAUSE_RECOVER_AFTER_MS = 10 * 60 * 1000;

/** Tags the notices about stuck work. */
export const STUCK_WORK_NOTICE = "stuck";

interface StuckWorkTexts {
  /** Stored in the thread in English and translated by whoever reads it. */
  stopped: string;
  /** Notices come from deployments in China and are shown as they stand. */
  reminder: { kind: "help" | "takeover"; title: string; body: string };
  stopNotice: string;
}

const texts: Readonly<Record<StuckWorkStatus, StuckWorkTexts>> = {
  queued: {
    stopped: "Stopped. This stayed queued without starting.",
    reminder: { kind: "help", title: "仍在排队", body: "它一直在等待开始。" },
    stopNotice: "已停止。它一直在排队，没有开始。",
  },
  waiting_input: {
    stopped: "Stopped. This was still waiting for an answer.",
    reminder: { kind: "help", title: "仍需要你的回答", body: "它一直在等你回复。" },
    stopNotice: "已停止。它仍在等待回答。",
  },
  waiting_takeover: {
    stopped: "Stopped. This was still waiting for you on the screen.",
    reminder: { kind: "takeover", title: "仍需要你", body: "屏幕一直在等你操作。" },
    stopNotice: "已停止。它仍在等你到屏幕前操作。",
  },
};

export function isStuckWorkStatus(status: string): status is StuckWorkStatus {
  // Widened because `includes` on the tuple accepts only the tuple's own literals, not an
  // arbitrary string.
  return (STUCK_WORK_STATUSES as readonly string[]).includes(status);
}

/**
 * A time that can't be read gives NaN, which becomes 0: such work counts as new and is neither
 * notified nor expired. A time in the future gives a negative age, with the same effect.
 */
export function stuckWorkAgeMs(since: Date | string, now: Date): number {
  const age = now.getTime() - new Date(since).getTime();
  return Number.isNaN(age) ? 0 : age;
}

export function stuckWorkAction(work: {
  ageMs: number;
  alreadyNotified: boolean;
}): "expire" | "notify" | "none" {
  // Tested before the notice, so work first looked at after 25 hours expires at once, notified or
  // not.
  if (work.ageMs >= STUCK_WORK_EXPIRE_AFTER_MS) return "expire";
  return work.ageMs >= STUCK_WORK_NOTIFY_AFTER_MS && !work.alreadyNotified ? "notify" : "none";
}

export function isAgedStuckWork(
  status: RunStatus,
  since: Date | string,
  now: number = Date.now(),
): boolean {
  const age = stuckWorkAgeMs(since, new Date(now));
  return isStuckWorkStatus(status) && age >= STUCK_WORK_NOTIFY_AFTER_MS;
}

/** Marks the message that tells of the stop, so that it is written once. */
export function stuckWorkExpiredNonce(id: string): string {
  return `stuck-expired:${id}`;
}

export function stuckWorkStatusMessage(status: string): string | undefined {
  return isStuckWorkStatus(status) ? texts[status].stopped : undefined;
}

export function stuckWorkStatusMessages(): string[] {
  return STUCK_WORK_STATUSES.map((status) => texts[status].stopped);
}

export function stuckWorkReminder(status: string, botName: string | null | undefined) {
  if (!isStuckWorkStatus(status)) return undefined;
  const { kind, title, body } = texts[status].reminder;
  return { kind, title: `${displayName(botName, "Bot")} ${title}`, body };
}

export function stuckWorkStoppedNotification(status: string, botName: string | null | undefined) {
  const body = isStuckWorkStatus(status) ? texts[status].stopNotice : undefined;
  const title = `${displayName(botName, "Bot")} 已停止`;
  return { kind: "failure" as const, title, ...(body !== undefined && { body }) };
}
