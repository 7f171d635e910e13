/*
 * Reports the runs of the bots in a space, either those under way or the recently finished ones.
 * It filters all runs by whether they are complete, turns each into a row with its bot, group and
 * prompt, and sorts the rows by their last update.
 */
import type { RunActivityRow } from "#contract/messages/runs.ts";
import { truncatedPlainText } from "#shared/text/plain-text.ts";
import type { Procedures, Service } from "../context.ts";
import { type RunRow, textOf } from "../threads.ts";

const maxRecent = 20;

/** What the bots of a space are doing. */
export function runs({ chats, threads }: Service) {
  // Returns one row or none, so that flatMap drops runs whose bot is gone or whose thread lies in
  // another space.
  function toRow(run: RunRow, spaceId: string): RunActivityRow[] {
    const thread = chats.findThreadOfRun(run);
    const bot = chats.bots.get(run.botId);
    if (!bot || thread?.spaceId !== spaceId) return [];
    const prompt = threads.messagesOf(thread.id).find(({ seq }) => seq === run.afterSeq);
    return [
      {
        runId: run.id,
        botId: bot.id,
        botName: bot.name,
        groupId: thread.groupId ?? null,
        groupName: chats.groups.get(thread.groupId ?? "")?.name ?? null,
        threadId: thread.id,
        status: run.status,
        trigger: run.trigger,
        notificationsEnabled: bot.notifyOnFinish,
        promptSnippet: run.title ?? truncatedPlainText(prompt ? textOf(prompt.blocks) : "", 120),
        agentMessage: null,
        updatedAt: run.completedAt ?? run.createdAt,
      },
    ];
  }

  return {
    runs: {
      list({ input: { filter }, context: { space } }) {
        // The two tests must agree: "active" wants runs without a completion time, any other
        // filter wants those with one.
        const isWanted = (run: RunRow) => (run.completedAt === null) === (filter === "active");
        // The sort below is stable, so after this reversal runs with equal times show the later
        // stored one first.
        const rows = threads.runs.list().filter(isWanted).toReversed();
        const own = rows
          .flatMap((run) => toRow(run, space.id))
          .toSorted((a, b) => b.updatedAt.localeCompare(a.updatedAt));
        return { runs: filter === "active" ? own : own.slice(0, maxRecent) };
      },
    },
  } satisfies Procedures;
}
