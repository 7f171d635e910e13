import type { GroupMember } from "#contract/bots/member.ts";
import {
  backgroundTaskTitle,
  workingTaskTitle,
} from "#features/messages/presentation/background-tasks.ts";
import { isActive, isRunWorking } from "#shared/runs/run-status.ts";
import { type LiveActivity, liveMessageComposing } from "#shared/thread/live-message.ts";
import {
  isLiveReply,
  latestReply,
  liveActivity,
  threadParts,
} from "#shared/thread/live-messages.ts";
import type { LoadedRun, LoadedThread } from "#shared/thread/loaded-thread.ts";
import type { WorkingBot } from "../rows/activity-mark.tsx";
import type { RosterBot } from "./roster.ts";

export interface ThreadWorkInput {
  snap: LoadedThread | null;
  inGroup: boolean;
  /** Of a thread with one bot. */
  currentBot: RosterBot | undefined;
  currentBotStatus: string | undefined;
  /** The ids of the bots that are writing, joined by ",". */
  composingBots: string;
}

export interface ThreadWork {
  /** A bot works, or waits for the person. */
  isWorking: boolean;
  /** Who is shown at work below the newest message. */
  bots: WorkingBot[];
  /** Set when nothing but background tasks is going on. */
  taskTitle: string | undefined;
  /** The newest, with the id of the bot that says so. */
  activity: (LiveActivity & { botId: string | undefined }) | undefined;
}

/** What is going on in a thread, as far as its screen tells. */
export function threadWork(input: ThreadWorkInput): ThreadWork {
  const { snap, inGroup, currentBotStatus, composingBots } = input;
  const runs = snap?.activeRuns ?? (snap?.run ? [snap.run] : []);
  const taskTitle = workingTaskTitle(runs);
  const members = inGroup ? busyMembers(runs, snap?.members ?? []) : [];
  const bots = inGroup ? members.filter(({ status }) => isRunWorking(status)) : workingBot(input);
  const writing = new Set(composingBots.split(","));
  return {
    isWorking: inGroup ? members.length > 0 : isActive(currentBotStatus ?? ""),
    bots: bots.map((bot) => ({ ...bot, composing: writing.has(bot.id) })),
    taskTitle,
    activity: taskTitle ? undefined : foregroundActivity(snap, runs),
  };
}

/** The first active run of a bot decides. */
function busyMembers(runs: readonly LoadedRun[], members: readonly GroupMember[]): WorkingBot[] {
  const byBot = new Map<string, WorkingBot>();
  for (const { botId = "", status } of runs) {
    const member = members.find((one) => one.botId === botId);
    if (!member || byBot.has(botId) || !isActive(status)) continue;
    const { name, color, avatarSet } = member;
    byBot.set(botId, { id: botId, name, color, avatarSet, status });
  }
  return [...byBot.values()];
}

/** Once the reply's text streams in, that itself shows the bot at work. */
function workingBot({ snap, currentBot, currentBotStatus: status }: ThreadWorkInput): WorkingBot[] {
  const isReplying = threadParts(snap?.messages ?? []).moving.some(
    (message) => isLiveReply(message) && liveMessageComposing(message.blocks),
  );
  if (!currentBot || !isRunWorking(status) || isReplying) return [];
  const { id, name, color, avatarSet } = currentBot;
  return [{ id, name, color, avatarSet, status }];
}

function foregroundActivity(snap: LoadedThread | null, runs: readonly LoadedRun[]) {
  const background = new Set(runs.filter(backgroundTaskTitle).map(({ id }) => id));
  const active = threadParts(snap?.messages ?? []).moving.filter(
    (message) => !background.has(message.runId ?? "") && liveActivity([message]) !== undefined,
  );
  const activity = liveActivity(active);
  return activity && { ...activity, botId: latestReply(active)?.botId };
}
