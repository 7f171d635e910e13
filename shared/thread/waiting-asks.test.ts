/*
 * Checks which messages hold a question that can be answered and which a given user may dismiss.
 * One thread with three runs serves both functions: its messages differ in run, input, approval
 * and status, so each one left out shows a condition at work.
 */
import { expect, test } from "vitest";
import { type AskBlock, isSecretAskBlock } from "../tools/asks.ts";
import { answerableAskMessageIds, dismissableAskMessageIds } from "./waiting-asks.ts";

const ask = (fields: Partial<AskBlock> = {}): AskBlock => ({ kind: "ask", text: "?", ...fields });

const message = (id: string, runId: string, block: AskBlock) => ({
  id,
  runId,
  role: "bot" as const,
  blocks: [block],
});

test("only what a waiting run asks can be answered, and secrets refused by the run's user", () => {
  const secret = ask({ input: "secret" });
  const messages = [
    message("question", "1", ask()),
    message("secret", "1", secret),
    message("someone's secret", "2", secret),
    message("approval", "1", ask({ input: "secret", approvalEffectId: "e" })),
    message("answered", "1", ask({ input: "secret", status: "answered" })),
    message("over", "3", secret),
  ];
  const run = { id: "1", status: "waiting_input" as const, userId: "me" };
  const activeRuns = [
    run,
    { ...run, id: "2", userId: "you" },
    { ...run, id: "3", status: "running" as const },
  ];
  const thread = { messages, run, activeRuns };
  expect([...answerableAskMessageIds(thread)]).toEqual([
    "question",
    "secret",
    "someone's secret",
    "approval",
  ]);
  // "someone's secret" belongs to a run of another user, and "approval" doesn't count as a request
  // for a secret, as the last check confirms.
  expect([...dismissableAskMessageIds(thread, "me")]).toEqual(["secret"]);
  // An empty list of active runs is taken at its word; the single run steps in only when the list
  // is missing, as below, where run 1 gives three messages.
  expect(answerableAskMessageIds({ messages, run, activeRuns: [] }).size).toBe(0);
  expect(answerableAskMessageIds({ messages, run }).size).toBe(3);
  expect(dismissableAskMessageIds(thread, null).size).toBe(0);
  expect(isSecretAskBlock(messages[3]!.blocks[0]!)).toBe(false);
});
