/*
 * Lists, changes and deletes the saved prompts of bots, and starts and pages through their runs.
 * Access to a routine goes through its bot: the routine counts as found only if that bot belongs
 * to the space of the context. A test run leaves two records with one id, the run in the thread
 * and a row in the routine's history. History reads the row and overlays it with the present state
 * of the thread run.
 */
import { ORPCError } from "@orpc/server";
import { ROUTINE_HISTORY_PAGE_SIZE } from "#contract/work/routine-limits.ts";
import type { Routine, RoutineRunCursor } from "#contract/work/routines.ts";
import { nextCronDateAcross } from "#shared/schedule/next-run.ts";
import { inboundRoutineBlock } from "#shared/server/prompts/routine-blocks.ts";
import { botFor, type Context, notFound, ok, type Procedures, type Service } from "../context.ts";
import { type RoutineRow, type RoutineRunRow, routineTables } from "../routines.ts";

/**
 * Equal times fall back on the id, in descending order, so two different runs never tie. The
 * paging in history needs this to know on which side of the cursor a run lies.
 */
const newestFirst = (a: RoutineRunCursor, b: RoutineRunCursor) =>
  a.createdAt === b.createdAt ? b.id.localeCompare(a.id) : b.createdAt.localeCompare(a.createdAt);

/** The saved prompts of bots, and their runs. */
export function routineProcedures(service: Service) {
  const { store, chats, threads, runner } = service;
  const { routines, routineRuns } = routineTables(store);

  // Gives undefined rather than an error, so that callers can choose between skipping the bot and
  // refusing.
  function botIn({ space }: Context, botId: string) {
    const bot = chats.bots.get(botId);
    return bot?.spaceId === space.id ? bot : undefined;
  }

  function find(context: Context, routineId: string) {
    const routine = routines.get(routineId);
    const bot = routine && botIn(context, routine.botId);
    return routine && bot ? { routine, bot } : notFound("This routine");
  }

  // Only an explicit false locks a routine; a row without the field can be edited.
  function findEditable(context: Context, routineId: string) {
    const { routine } = find(context, routineId);
    if (routine.editable !== false) return routine;
    throw new ORPCError("FORBIDDEN", { message: "Only its owner can change this routine." });
  }

  const runsOf = (routineId: string) =>
    routineRuns
      .list()
      .filter((run) => run.routineId === routineId)
      .toSorted(newestFirst);

  function toRoutine(row: RoutineRow): Routine {
    // A routine that is switched off has no next run, whatever its schedules say.
    const next = row.active ? nextCronDateAcross(row.crons, new Date(), row.timezone) : null;
    const lastRunAt = runsOf(row.id)[0]?.createdAt ?? null;
    return { ...row, lastRunAt, nextRunAt: next?.toISOString() ?? null };
  }

  const routinesOf = (botId: string) =>
    routines
      .list()
      .filter((routine) => routine.botId === botId)
      .map(toRoutine);

  /** How a run that this server has started is going stands in its thread. */
  function withOutcome(row: RoutineRunRow): RoutineRunRow {
    // The history row keeps the state from when it was saved, so a known thread run takes
    // precedence over it. Without one, the row is returned as stored.
    const run = threads.runs.get(row.id);
    if (!run) return row;
    const { status, error, completedAt } = run;
    // A run may post several messages; the last one counts as its reply.
    const reply = threads.messagesOf(run.threadId).findLast(({ runId }) => runId === run.id);
    return { ...row, status, error, completedAt, messageId: reply?.id ?? null };
  }

  return {
    routines: {
      list: ({ input, context }) => routinesOf(botFor(service, context, input.botId).id),
      // Bots outside the space are left out without an error, so one outdated mention doesn't
      // spoil the whole list.
      listForMentions: ({ input, context }) =>
        input.botIds
          .filter((botId) => botIn(context, botId))
          .map((botId) => ({ botId, routines: routinesOf(botId) })),
      update: ({ input: { routineId, runAt, ...changes }, context }) =>
        toRoutine(routines.save({ ...findEditable(context, routineId), ...changes })),
      remove({ input, context }) {
        const { id } = findEditable(context, input.routineId);
        // The runs go together with their routine, as nothing could reach them by its id
        // afterwards.
        store.together(() => {
          for (const run of runsOf(id)) routineRuns.remove(run.id);
          routines.remove(id);
        });
        return ok;
      },
      history({ input: { routineId, before, limit = ROUTINE_HISTORY_PAGE_SIZE }, context }) {
        const all = runsOf(find(context, routineId).routine.id);
        // Keeps what sorts after the cursor. The run at the cursor compares as 0 and is left out,
        // so it doesn't appear on two pages.
        const older = before ? all.filter((run) => newestFirst(before, run) < 0) : all;
        // With a limit of 20 and 45 older runs, the cursor is the 20th run. With exactly 20 there
        // is no cursor, since nothing follows.
        const last = older.length > limit ? older[limit - 1] : undefined;
        return {
          runs: older.slice(0, limit).map(withOutcome),
          nextCursor: last ? { id: last.id, createdAt: last.createdAt } : null,
        };
      },
      testRun({ input: { routineId, clientNonce }, context }) {
        const { routine, bot } = find(context, routineId);
        // The user's id is put in front so that the same nonce from two users doesn't match.
        // Without a nonce, each call starts a new run.
        const nonce = clientNonce && `${context.user.id} ${clientNonce}`;
        const earlier = nonce ? runsOf(routineId).find((run) => run.nonce === nonce) : undefined;
        // A repeated request gets the run that the first one started, and nothing is started
        // again.
        if (earlier) return { runId: earlier.id };
        return store.together(() => {
          const { id, status, error, createdAt, startedAt, completedAt } = runner.start({
            thread: chats.threadOf(bot),
            botId: bot.id,
            userId: context.user.id,
            text: inboundRoutineBlock(routine),
            trigger: "routine",
          });
          const times = { createdAt, startedAt, completedAt };
          const place = { botId: bot.id, groupId: null, messageId: null };
          // The row takes over the id of the thread run, by which withOutcome finds its state
          // later.
          routineRuns.save({ id, routineId, nonce, status, error, ...times, ...place });
          return { runId: id };
        });
      },
    },
  } satisfies Procedures;
}
