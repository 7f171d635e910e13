/*
 * Works out a user's usage from the number of their runs, since no calls are recorded. The runs in
 * spaces that the user can find are counted, each model's fixed figures are multiplied by that
 * count, and the totals are summed over the models.
 */
import type { Procedures, Service } from "../context.ts";

/** The scripted bots call no model, so each run counts as one call of each of these two. */
const models = [
  { model: "example-large", inputTokens: 2400, outputTokens: 310, costUsd: 0.012 },
  { model: "example-small", inputTokens: 520, outputTokens: 40, costUsd: 0.0002 },
];

export const usage = ({ chats, threads }: Service) =>
  ({
    usage: {
      summary({ context: { user } }) {
        const runs = threads.runs.list().filter((run) => {
          // A run whose thread is gone isn't counted, nor is one in a space that this user can't
          // find.
          const thread = chats.findThreadOfRun(run);
          return thread && chats.findSpace(user, thread.spaceId);
        }).length;
        // With 3 runs, example-large shows 3 calls and (2400 + 310) * 3 = 8130 tokens in total.
        const used = models.map(({ model, inputTokens, outputTokens, costUsd }) => ({
          provider: "Example Models",
          model,
          modelCalls: runs,
          inputTokens: inputTokens * runs,
          outputTokens: outputTokens * runs,
          totalTokens: (inputTokens + outputTokens) * runs,
          costUsd: costUsd * runs,
        }));
        // Adds one field up over the models: for 3 runs, 8130 + 1680 = 9810 tokens in total.
        const sum = (field: "inputTokens" | "outputTokens" | "totalTokens" | "costUsd") =>
          used.reduce((total, each) => total + each[field], 0);
        return {
          runs,
          inputTokens: sum("inputTokens"),
          outputTokens: sum("outputTokens"),
          totalTokens: sum("totalTokens"),
          costUsd: sum("costUsd"),
          models: used,
        };
      },
    },
  }) satisfies Procedures;
