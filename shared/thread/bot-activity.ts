import { isActive } from "../runs/run-status.ts";
import {
  ACTIVITY_PRIORITIES,
  logoAvatarActivity,
  type LogoAvatarActivity,
  type LogoAvatarSignals,
} from "./activity.ts";

export interface RunRecord {
  signals: LogoAvatarSignals;
  /** Higher for what was told later, in whatever thread. */
  stamp: number;
}

/** What is known of the bots in one thread. */
export interface ThreadActivity {
  runs: Map<string, RunRecord>;
  /** Bots that are known to do nothing here, whatever the screens still say of their runs. */
  idleBots: Set<string>;
}

/** Of several runs the most telling one counts; of finished ones the last. */
function activityOfRuns(runs: readonly RunRecord[]): LogoAvatarActivity {
  const shown = runs.filter(({ signals }) => !signals.background);
  const live = shown.filter(({ signals }) => isActive(signals.status));
  if (live.length > 0) {
    const activities = live.map(({ signals }) => logoAvatarActivity(signals));
    return activities.reduce((best, activity) =>
      ACTIVITY_PRIORITIES[activity] > ACTIVITY_PRIORITIES[best] ? activity : best,
    );
  }
  const latest = shown.reduce<RunRecord | undefined>(
    (last, run) => (last && last.stamp > run.stamp ? last : run),
    undefined,
  );
  return latest?.signals.status === "failed" ? "error" : "idle";
}

export function activityByBot(threads: Iterable<ThreadActivity>): Map<string, LogoAvatarActivity> {
  const activities = new Map<string, LogoAvatarActivity>();
  const runsByBot = new Map<string, RunRecord[]>();
  for (const { idleBots, runs } of threads) {
    for (const botId of idleBots) activities.set(botId, "idle");
    for (const run of runs.values()) {
      const { botId } = run.signals;
      const ofBot = runsByBot.get(botId);
      if (ofBot) ofBot.push(run);
      else runsByBot.set(botId, [run]);
    }
  }
  for (const [botId, runs] of runsByBot) activities.set(botId, activityOfRuns(runs));
  return activities;
}

/** A bot's finished runs say nothing more once a later one of their kind has finished. */
export function dropOlderFinished(runs: Map<string, RunRecord>, finished: LogoAvatarSignals) {
  for (const [runId, { signals }] of runs) {
    const isOlder =
      signals !== finished &&
      signals.botId === finished.botId &&
      signals.background === finished.background &&
      !isActive(signals.status);
    if (isOlder) runs.delete(runId);
  }
}
