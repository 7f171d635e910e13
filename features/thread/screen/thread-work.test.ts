/*
 * Checks threadWork on small handmade threads: who is shown at work, whether the thread counts as
 * working, and which task title or activity is told. The builders fill in what a case doesn't care
 * about, so a test spells out just the runs and messages that decide it. Cases with a single bot
 * go through inBotThread, and the group case passes its own input.
 */
import { expect, test } from "vitest";
import { putLiveMessage } from "#shared/thread/live-messages.ts";
import type { LoadedMessage, LoadedRun, LoadedThread } from "#shared/thread/loaded-thread.ts";
import type { RosterBot } from "./roster.ts";
import { threadWork } from "./thread-work.ts";

const members = ["a", "b", "c"].map((botId) => ({ botId, name: botId, color: "#FF0000" }));
const thread = (activeRuns: LoadedRun[], messages: LoadedMessage[] = []): LoadedThread => ({
  threadId: "t",
  messages,
  olderCursor: null,
  run: null,
  activeRuns,
  members,
});
/**
 * The given block is spread last, so a case can replace the text or add activity. The id comes
 * from the run, so pieces of one run share it.
 */
const live = (block: object, runId = "1"): LoadedMessage => ({
  id: `progress:${runId}`,
  role: "bot",
  runId,
  blocks: [{ kind: "progress", text: "Reading", ...block }],
});
/**
 * The bot's id serves as run id too: both pieces from "a" get the id "progress:a".
 */
const says = (botId: string, text: string, activity = true) => ({
  ...live({ text, activity }, botId),
  botId,
});
const bot: RosterBot = {
  id: "a",
  name: "Ada",
  color: "#FF0000",
  notifyOnFinish: true,
  status: "idle",
  threadId: "t",
};
const inBotThread = (snap: LoadedThread, currentBotStatus: string) =>
  threadWork({ snap, inGroup: false, currentBot: bot, currentBotStatus, composingBots: "" });

test("a group shows the bots at work, by the first run of each", () => {
  // Run 1 is over, so run 2 is the first active one of b. For a it is run 3, which waits, and run
  // 4 no longer counts. Run 5 belongs to no member. That leaves b alone in bots.
  const runs: LoadedRun[] = [
    { id: "1", botId: "b", status: "completed" },
    { id: "2", botId: "b", status: "running" },
    { id: "3", botId: "a", status: "waiting_input" },
    { id: "4", botId: "a", status: "running" },
    { id: "5", botId: "gone", status: "running" },
  ];
  const snap = thread(runs);
  const asked = { inGroup: true, currentBot: undefined, currentBotStatus: undefined };
  const work = threadWork({ ...asked, snap, composingBots: "a,b" });
  expect(work.isWorking).toBe(true);
  expect(work.bots).toMatchObject([{ id: "b", status: "running", composing: true }]);
  // Keeps run 3 alone. Waiting is active, so isWorking is true, but it isn't working, so no bot is
  // shown.
  const waiting = threadWork({ ...asked, snap: thread(runs.slice(2, 3)), composingBots: "" });
  expect(waiting).toMatchObject({ isWorking: true, bots: [] });
});

test("a bot is shown at work until its reply streams in", () => {
  const runs: LoadedRun[] = [{ id: "1", botId: "a", status: "running" }];
  const reading = inBotThread(thread(runs, [live({ activity: true })]), "running");
  expect(reading).toMatchObject({ bots: [{ id: "a" }], activity: { text: "Reading" } });
  // Without activity the text is the reply itself, so bots empties while isWorking still follows
  // the status.
  const writing = inBotThread(thread(runs, [live({})]), "running");
  expect(writing).toMatchObject({ isWorking: true, bots: [] });
  expect(inBotThread(thread([]), "completed")).toMatchObject({ isWorking: false, bots: [] });
});

test("of several bots at work, the one that began something last tells what it does", () => {
  const pieces = [says("a", "Searching"), says("b", "Reading"), says("a", "Writing down")];
  const writes = says("b", "Here is", false);
  // Replays the first one, two, three and four pieces from an empty list and notes the activity
  // after each.
  const activities = [...pieces, writes].map((_, index, all) => {
    const messages = all.slice(0, index + 1).reduce(putLiveMessage, []);
    return inBotThread(thread([], messages), "running").activity;
  });
  const last = { text: "Writing down", botId: "a" };
  expect(activities).toEqual([
    { text: "Searching", botId: "a" },
    { text: "Reading", botId: "b" },
    last,
    last,
  ]);
});

test("a background task stands for itself, and its activity for nothing else", () => {
  const task: LoadedRun = {
    id: "1",
    botId: "a",
    status: "running",
    executionKind: "task",
    title: "Sort",
  };
  const messages = [live({ activity: true })];
  expect(inBotThread(thread([task], messages), "running")).toMatchObject({ taskTitle: "Sort" });
  // The message belongs to run 1, the task. Beside a reply the task gives no title, and its
  // message is left out by run id, so both values are undefined.
  const reply: LoadedRun = { id: "2", botId: "a", status: "running" };
  const both = inBotThread(thread([task, reply], messages), "running");
  expect([both.taskTitle, both.activity]).toEqual([undefined, undefined]);
});
