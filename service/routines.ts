/*
 * Sets up the tables for routines and their runs, creates routines, and gives a bot some examples.
 * A new routine is made by addRoutine, which lays the caller's fields over the defaults and saves
 * the row. The examples go through it as well, and the runs of the first one are then written
 * straight into their table.
 */
import { randomUUID } from "node:crypto";
import type { Routine, RoutineRun } from "#contract/work/routines.ts";
import type { BotRow } from "./chats.ts";
import type { Store } from "./store.ts";

/** This server keeps no clock for routines: they run when a message names them. */
export type RoutineRow = Omit<Routine, "lastRunAt" | "nextRunAt">;

/** `nonce` is that of the request which started the run. */
export type RoutineRunRow = RoutineRun & { routineId: string; nonce?: string };

/**
 * The keys left out of the type have no fixed default: addRoutine or its caller supplies them. If
 * RoutineRow gains another required field, this constant no longer compiles until it has a value.
 */
const routineDefaults: Omit<
  RoutineRow,
  "botId" | "createdAt" | "id" | "name" | "prompt" | "timezone"
> = {
  crons: [],
  active: true,
  notify: true,
  webhookEnabled: false,
  githubEnabled: false,
  messageProvider: null,
  modelProvider: null,
  modelId: null,
  thinkingLevel: null,
  watch: null,
  watchState: null,
};

/**
 * The table gets the same defaults that addRoutine spreads, so the two can't drift apart.
 */
export const routineTables = (store: Store) => ({
  routines: store.table<RoutineRow>("routines", routineDefaults),
  routineRuns: store.table<RoutineRunRow>("routineRuns"),
});

export type NewRoutine = Pick<RoutineRow, "name" | "prompt"> & Partial<RoutineRow>;

/**
 * The caller's fields come last and can replace any of those above, even the id or the creation
 * time. Without a time zone of its own, a routine gets that of the server process.
 */
export const addRoutine = (store: Store, botId: string, own: NewRoutine): RoutineRow =>
  routineTables(store).routines.save({
    ...routineDefaults,
    id: randomUUID(),
    botId,
    timezone: new Intl.DateTimeFormat().resolvedOptions().timeZone,
    createdAt: new Date().toISOString(),
    ...own,
  });

const day = 86_400_000;
const daysAgo = (days: number) => new Date(Date.now() - days * day).toISOString();

/** Three routines. The first has twelve runs, of which the newest wrote this message. */
export function addExampleRoutines(store: Store, bot: BotRow, messageId: string | null) {
  const { routineRuns } = routineTables(store);
  // The age in days becomes the creation time, in place of the present moment that addRoutine
  // would set.
  const add = (age: number, own: NewRoutine) =>
    addRoutine(store, bot.id, { createdAt: daysAgo(age), ...own });

  const briefing = add(30, {
    name: "Daily briefing",
    prompt: "Read what is new in my fields since yesterday, and tell me the three best finds.",
    crons: ["0 8 * * *"],
  });
  // Set for 15:30 in Tokyo from Monday to Friday, but switched off.
  add(20, {
    name: "Tokyo market close",
    prompt: "Tell me how the market closed, in two sentences.",
    crons: ["30 15 * * 1-5"],
    timezone: "Asia/Tokyo",
    active: false,
  });
  add(10, {
    name: "Support triage",
    prompt: "Sort each new request by how urgent it is.",
    webhookEnabled: true,
    messageProvider: "slack",
    editable: false,
  });

  for (let age = 0; age < 12; age += 1) {
    // Runs go from the newest to the oldest, a day apart. The added 0.05 of a day puts the newest
    // 72 minutes back instead of at this very moment.
    const at = daysAgo(age + 0.05);
    // The third newest run is the one that failed, so the list shows both outcomes.
    const hasFailed = age === 2;
    routineRuns.save({
      id: randomUUID(),
      routineId: briefing.id,
      botId: bot.id,
      groupId: null,
      status: hasFailed ? "failed" : "completed",
      error: hasFailed ? "429 Rate limit reached for requests" : null,
      createdAt: at,
      startedAt: at,
      completedAt: at,
      messageId: age === 0 ? messageId : null,
    });
  }
}
