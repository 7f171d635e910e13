/*
 * Plays answers that come late, or after someone has stopped caring, to the sign-in polling and to
 * the model probe. The sign-in tests script the checks and pass one holder between attempts; the
 * probe test gathers state and callbacks in one place, where an outdated answer would show up.
 */
import { expect, test } from "vitest";
import {
  cancelModelOAuthAttempt,
  finishModelOAuthAttempt,
  type ModelOAuthCheck,
  waitForModelOAuthCompletion,
} from "./oauth.ts";
import { createModelProbe, initialModelProbeState } from "./probe.ts";

const pending = { status: "pending" } as const;

// In the last row three pending answers use up the attempts, so the fourth, "ready", is never
// asked for.
test.each<[ModelOAuthCheck[], string]>([
  [[pending, pending, { status: "ready" }], "ready"],
  [[{ status: "error", error: "Denied" }, { status: "ready" }], "Denied"],
  [[pending, pending, pending, { status: "ready" }], "Sign-in timed out. Try again."],
])("three checks of %j end with: %s", async (answers, outcome) => {
  const options = { attempts: 3, pollIntervalMs: 0 };
  const result = await waitForModelOAuthCompletion(async () => answers.shift()!, options).then(
    ({ status }) => status,
    (failure: Error) => failure.message,
  );
  expect(result).toBe(outcome);
});

test("a cancelled sign-in stops waiting at once, and its end leaves the next one alone", async () => {
  const first = new AbortController();
  const holder = { current: first };
  // With ten minutes between checks, only an abort that cuts the wait short lets the test end in
  // time.
  const options = { signal: first.signal, pollIntervalMs: 600_000 };
  const waiting = waitForModelOAuthCompletion(async () => pending, options);
  // The timer fires after the first check has answered, so the abort hits the delay and not the
  // check.
  setTimeout(() => cancelModelOAuthAttempt(holder, () => {}));
  await expect(waiting).rejects.toMatchObject({ name: "AbortError" });
  const second = (holder.current = new AbortController());
  finishModelOAuthAttempt(holder, first, () => {});
  expect(holder.current).toBe(second);
});

test("only the latest probe is heard, and none after a reset", async () => {
  let state = initialModelProbeState;
  const heard: unknown[] = [];
  const probes = createModelProbe((next) => (state = next));
  const ask = (baseUrl: string) =>
    probes.probe({
      baseUrl,
      apiKey: "",
      request: async () => ({ models: [baseUrl] }),
      onSuccess: (models) => heard.push(models),
      onError: (failure) => heard.push(failure),
    });
  // The blank address returns before it takes a turn, so "b" stays the latest question.
  await Promise.all([ask("a"), ask("b"), ask("  ")]);
  expect(state).toEqual({ models: ["b"], baseUrl: "b", probing: false });
  const late = ask("c");
  probes.reset();
  await late;
  expect([state, heard]).toEqual([initialModelProbeState, [["b"]]]);
});
