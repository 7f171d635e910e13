/*
 * Simulates updating or recovering a bot's computer as a timed job. Starting one decides its
 * outcome and end time at once and writes both the job and the computer's coming state. Later
 * reads only compute the stage and status from the clock through toJob, so no timer runs and
 * nothing is written as the job advances.
 */
import { randomUUID } from "node:crypto";
import { ORPCError } from "@orpc/server";
import type { ComputerUpdate } from "#contract/computers/computer.ts";
import { computerUpdateStages } from "#shared/computer/update-stages.ts";
import { computersIn, stateOf } from "../computer/computers.ts";
import { botFor, type Context, notFound, ok, type Procedures, type Service } from "../context.ts";

/**
 * How long one stage lasts, before pace scales it.
 */
const STAGE_MS = 2000;

/** A job's stage follows from the clock, so it goes on while nobody asks, and over a restart. */
interface JobRow extends Omit<ComputerUpdate, "status" | "stage"> {
  /**
   * Lets jobs be listed and dismissed by space, without looking up the bot.
   */
  spaceId: string;
  computerId: string;
  startedAt: number;
  endsAt: number;
  /**
   * Settled at the start, but shown as the status only once endsAt has passed.
   */
  outcome: "completed" | "failed" | "interrupted";
}

/** A job that goes wrong does so while it recreates the computer. */
function stagesOf({ action, outcome }: Pick<JobRow, "action" | "outcome">) {
  // A job that goes wrong ends with "recreating" as its last stage, so the action's stages must
  // contain it; otherwise the list would be empty.
  const stages = computerUpdateStages(action);
  return outcome === "completed" ? stages : stages.slice(0, stages.indexOf("recreating") + 1);
}

function toJob(row: JobRow, now = Date.now()): ComputerUpdate {
  const { id, botId, name, mode, action, startedAt, endsAt, outcome } = row;
  const stages = stagesOf(row);
  const isOver = now >= endsAt;
  // With 4 stages over 8000 ms, 5000 ms in gives floor(4 * 5000 / 8000) = 2, the third stage. A
  // finished job uses -1, which at() reads as the last stage. Testing isOver first also avoids
  // dividing by zero when pace is 0.
  const index = isOver
    ? -1
    : Math.floor((stages.length * (now - startedAt)) / (endsAt - startedAt));
  const stage = stages.at(index) ?? "preparing";
  return { id, botId, name, mode, action, stage, status: isOver ? outcome : "running" };
}

/** Updates and recoveries. A fault ordered for "computer job" has the code "failed" or "interrupted". */
export function computerUpdateProcedures(service: Service) {
  const { store, faults, pace } = service;
  const computers = computersIn(store);
  const jobs = store.table<JobRow>("computerJobs");

  function start(context: Context, botId: string, action: ComputerUpdate["action"]) {
    const bot = botFor(service, context, botId);
    const computer = computers.of(bot);
    if (stateOf(computer) === "booting") {
      throw new ORPCError("CONFLICT", { message: "The computer is busy. Try again in a moment." });
    }
    // Asked for only after the busy check, so a refused call doesn't use up the fault. Another
    // code than these two counts as completed.
    const trouble = faults.take("computer job")?.code;
    const outcome = trouble === "failed" || trouble === "interrupted" ? trouble : "completed";
    const startedAt = Date.now();
    const endsAt = startedAt + stagesOf({ action, outcome }).length * STAGE_MS * pace;
    return store.together(() => {
      // A computer has one job at a time, so a new one replaces an earlier failure. Bots can share
      // a computer, hence the match on computerId.
      for (const { id, computerId } of jobs.list()) if (computerId === computer.id) jobs.remove(id);
      // Whoever had control loses it. A recovery leaves isUpToDate as it was, and so does an
      // update that goes wrong.
      computers.change(computer, {
        state: outcome === "completed" ? "running" : "error",
        readyAt: endsAt,
        lease: null,
        revision: computer.revision + 1,
        isUpToDate: computer.isUpToDate || (action === "update" && outcome === "completed"),
      });
      const about = { botId, name: bot.name, mode: bot.computerMode, action };
      const place = { spaceId: bot.spaceId, computerId: computer.id };
      return toJob(jobs.save({ id: randomUUID(), ...about, ...place, startedAt, endsAt, outcome }));
    });
  }

  return {
    computer: {
      update: ({ input, context }) => start(context, input.botId, "update"),
      recover: ({ input, context }) => start(context, input.botId, "recover"),
      // Finished jobs drop out by themselves, while failed and interrupted ones stay until
      // dismissed or replaced.
      updates: ({ context }) =>
        jobs
          .list()
          .filter(({ spaceId }) => spaceId === context.space.id)
          .map((row) => toJob(row))
          .filter(({ status }) => status !== "completed"),
      dismissUpdate({ input, context }) {
        // A missing job fails this comparison too, so both cases end here, before the removal.
        if (jobs.get(input.id)?.spaceId !== context.space.id) notFound("This job");
        jobs.remove(input.id);
        return ok;
      },
    },
  } satisfies Procedures;
}
