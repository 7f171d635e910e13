/*
 * Checks which calls disclose data to AI services, what they are about, and how the person is
 * asked. Mocks take the place of the server and the person, so the tests count questions and
 * grants. Questions still open are shared through a map in the tested module, not through the
 * mocks.
 */
import { expect, test, vi } from "vitest";
import type { AiRecipient } from "#contract/account/ai-consent.ts";
import { AI_CONSENT_REQUIRED } from "#contract/account/ai-disclosures.ts";
import {
  AiConsentBlocked,
  type AiConsentPreflight,
  aiConsentTarget,
  aiDataUsesForProcedure,
  ensureAiDataConsent,
} from "./ai-consent.ts";

const recipient = (key: string, use: AiRecipient["use"] = "model"): AiRecipient => ({
  key,
  name: key,
  use,
  detail: "",
  allowed: false,
});

/**
 * Answers are used up in order, and yes is the default after that. Granting doesn't change the
 * recipients, so a later call has to ask again.
 */
function preflight(recipients: AiRecipient[], answers: boolean[] = []) {
  return {
    uses: ["model", "memory"] as const,
    status: vi.fn<AiConsentPreflight["status"]>(async () => ({
      scope: "s",
      version: "1",
      recipients,
    })),
    prompt: vi.fn<AiConsentPreflight["prompt"]>(async () => answers.shift() ?? true),
    allow: vi.fn<AiConsentPreflight["allow"]>(async () => {}),
    coalesceKey: "space",
  };
}

// Names work with slashes or dots. Switching a routine off discloses nothing, while switching it
// on does.
test.each([
  ["threads/send", {}, ["model", "memory"]],
  ["routines.update", { active: false }, []],
  ["routines.update", { active: true }, ["model", "memory"]],
  ["voice/speak", {}, ["voice"]],
  ["threads/get", {}, []],
])("%s with %j discloses data for %j", (procedure, input, uses) => {
  expect(aiDataUsesForProcedure(procedure, input)).toEqual(uses);
});

test("a call is about its group, else its bot", () => {
  // The group hides the bot, the routine is kept beside it, and an unknown scope is dropped.
  const input = { groupId: "g", botId: "b", routineId: "r", scope: "nowhere" };
  expect(aiConsentTarget(input)).toEqual({ groupId: "g", routineId: "r" });
  expect(aiConsentTarget({ botId: "b", scope: "space" })).toEqual({
    botId: "b",
    settingsScope: "space",
  });
  expect([7, undefined].map(aiConsentTarget)).toEqual([{}, {}]);
});

test("asks only about what is needed, and not at all without a use", async () => {
  // Neither needs a question: "a" serves voice, which isn't among the uses, and "b" is already
  // allowed.
  const calls = preflight([recipient("a", "voice"), { ...recipient("b"), allowed: true }]);
  await ensureAiDataConsent(calls);
  // Returns before the status is fetched, hence the single status call below.
  await ensureAiDataConsent({ ...calls, uses: [] });
  expect(calls.status).toHaveBeenCalledTimes(1);
  expect(calls.prompt).not.toHaveBeenCalled();
});

test("two calls at once share a question, calls to two spaces don't", async () => {
  const calls = preflight([recipient("a")]);
  await Promise.all([ensureAiDataConsent(calls), ensureAiDataConsent(calls)]);
  expect(calls.prompt).toHaveBeenCalledTimes(1);
  // The grant repeats the scope and version from the status and names just the recipient that was
  // asked about.
  expect(calls.allow.mock.calls).toEqual([[{ scope: "s", version: "1", keys: ["a"] }]]);
  const other = { ...calls, coalesceKey: "other" };
  await Promise.all([ensureAiDataConsent(calls), ensureAiDataConsent(other)]);
  // One question from before plus two now: the first was forgotten once settled, and the two new
  // ones have different keys.
  expect(calls.prompt).toHaveBeenCalledTimes(3);
});

test("a refusal blocks the call and ends the questions, but not for ever", async () => {
  // The single refusal goes to "a", so "b" is never reached.
  const calls = preflight([recipient("a"), recipient("b")], [false]);
  await expect(ensureAiDataConsent(calls)).rejects.toThrow(
    new AiConsentBlocked(AI_CONSENT_REQUIRED),
  );
  expect(calls.prompt).toHaveBeenCalledTimes(1);
  await ensureAiDataConsent(calls);
  // One plus two: with the refusal used up, "a" and "b" are both asked and allowed.
  expect(calls.prompt).toHaveBeenCalledTimes(3);

  const cause = new Error("Update your server");
  // A status that can't be fetched blocks the call too, and the first error's message and cause
  // are kept.
  calls.status.mockRejectedValueOnce(cause);
  await expect(ensureAiDataConsent(calls)).rejects.toMatchObject({ message: cause.message, cause });
});
