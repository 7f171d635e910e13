/*
 * Pins down what is shown for the stored error of a run: fixed texts, provider answers of many
 * shapes, limits with reset dates and failures of backup models. These cases go through
 * `normalizeRunError` with a fixed clock and the default English, so whole sentences can be
 * compared. The last two tests cover why a message was refused and the texts of stopped turns,
 * which have to parse back into the values they were built from.
 */
import { expect, test } from "vitest";
import { modelFallbackFailure } from "./model-fallback.ts";
import { normalizeRunError } from "./run-errors.ts";
import { isImageInputConfirmation, isModelRequiredSendError } from "./send-errors.ts";
import {
  loopGuardStopText,
  parseLoopGuardStopText,
  parseToolBudgetStopText,
  toolBudgetStopText,
} from "./stop-texts.ts";

/**
 * The dates below are chosen around this moment: 2030-01-09 has passed, 2030-02-03 is still to
 * come.
 */
const now = Date.parse("2030-01-10T00:00:00Z");
const read = (text: string) => normalizeRunError(text, undefined, undefined, now);

// Each row holds a text, its kind and its recovery; undefined means that none is expected.
test.each([
  ["This model cannot read images. Choose a model that supports images.", "model", "model"],
  ["The model did not run the approved action. Try again.", "output", undefined],
  ["Connect a model in Settings before running bots.", undefined, "connection"],
  ["Too many computer requests. Try again later.", undefined, undefined],
  ["Stopped. This was still waiting for an answer.", undefined, undefined],
  ["This connection's request limit is too small. Choose another model.", "context", "model"],
])("%s", (text, kind, recovery) => {
  // The padding shows that the lookup uses the trimmed text while `details` keeps the stored one
  // unchanged.
  expect(read(` ${text}\n`)).toEqual({
    summary: text,
    details: ` ${text}\n`,
    ...(kind && { kind }),
    ...(recovery && { recovery }),
  });
});

/**
 * Builds an answer as providers send it, with an optional status in front: `inBody({ code: 529 })`
 * gives `{"error":{"code":529}}`.
 */
const inBody = (error: object, start = "") => start + JSON.stringify({ error });

// Several rows guard the order of the checks. With a 429, "insufficient_quota" is a credit limit,
// but "tpm" beside it makes it a rate limit again. "billing" rules out `isRateLimit` yet is too
// little for a spending limit, so the failure table's own row for 429 answers. A 413 is about
// length even when it says "rate limit". The row with a body inside a message expects the inner
// code "401" to count.
test.each([
  [
    inBody({ message: "Rate limit reached" }, "OpenAI API error (429): "),
    { kind: "rate", summary: "Your OpenAI is rate limiting requests. Try again shortly." },
  ],
  [inBody({ code: "insufficient_quota" }, "429: "), { kind: "credit", period: "none" }],
  [inBody({ message: "insufficient_quota tpm" }, "429 "), { kind: "rate" }],
  [inBody({ message: "billing" }, "429 "), { kind: "rate" }],
  [
    inBody({ message: "rate limit" }, "413: "),
    { kind: "context", summary: expect.stringContaining("too long for the model") },
  ],
  [
    inBody({ message: "Usage: your daily limit is spent, resets at 2030-02-03T10:00:00Z" }),
    {
      kind: "spending",
      period: "daily",
      recovery: "model",
      resetAt: Date.parse("2030-02-03T10:00:00Z"),
      summary: "Your model provider reached its daily spending limit. Resets Feb 3.",
    },
  ],
  [
    inBody({ message: "No credits", metadata: { limit_source: "key_limit", reset: "2030-03-01" } }),
    { kind: "key", recovery: "connection", resetAt: Date.parse("2030-03-01") },
  ],
  [
    inBody({ message: "key limit hit", metadata: { limit_source: "account" } }),
    { kind: "spending" },
  ],
  [inBody({ param: "max_completion_tokens" }, "400: "), { kind: "context", recovery: "model" }],
  [inBody({ message: "Invalid API key" }, "403: "), { kind: "auth", recovery: "connection" }],
  [inBody({ message: "Forbidden" }, "403: "), { kind: "access" }],
  ["AccessDeniedException: no", { kind: "access" }],
  ["400: The model does not exist", { kind: "model" }],
  ["500: code model_not_found", { kind: "model" }],
  ["connection error.", { summary: expect.stringContaining("couldn't be reached") }],
  [inBody({ code: 529 }), { summary: expect.stringContaining("is overloaded") }],
  ["fetch failed", { summary: expect.stringContaining("took too long") }],
  ["Unhandled stop reason: x", { kind: "output" }],
  ["The model hit its output limit before writing a response.", { kind: "output" }],
  [
    inBody({ message: inBody({ message: "openrouter_x", code: "401" }) }),
    { kind: "auth", summary: expect.stringContaining("Your OpenRouter") },
  ],
  [
    'TypeError: Headers.append: "Bearer ключ" is an invalid header value.',
    { kind: "auth", summary: expect.stringContaining("Your model provider rejected") },
  ],
])("the provider's %s", (text, meaning) => {
  // Only the fields that a row names are compared. The row with the Headers.append error holds a
  // key that no header can carry; it counts as a rejected key although it isn't a provider's
  // answer.
  expect(read(text)).toMatchObject(meaning);
});

// Odd input has to end in the general message, not in an exception: the object whose `toString` is
// a number would throw if it were turned into a string. After a 500, the sentence about the model
// is ignored.
test.each(["500: The model does not exist", '{"error":{"code":{"toString":1}}}', "{", ""])(
  "%j says nothing that helps",
  (text) => {
    // `toEqual` also makes sure that no kind, recovery or period is made up.
    expect(read(text)).toEqual({
      summary: "The model provider returned an error.",
      details: text,
    });
  },
);

// One date has passed, one doesn't exist in February and one has no such month.
test.each(["2030-01-09", "2030-02-30", "2030-13-01"])("a limit can't reset on %s", (date) => {
  // The limit and its period are still recognised; only the sentence about the reset is left out.
  const { resetAt, summary } = read(`weekly limit, resets on ${date}`);
  expect(resetAt).toBeUndefined();
  expect(summary).toBe("Your model provider reached its weekly spending limit.");
});

test("a failure of all models keeps what the first one said", () => {
  const backup = { provider: "openai", modelId: "m", reason: "down" };
  const failed = { ...backup, status: "failed" as const };
  const skipped = { ...backup, status: "skipped" as const };
  // Builds the stored text with `modelFallbackFailure` and reads it back, so writer and parser are
  // tested together.
  const summary = (...backups: (typeof failed | typeof skipped)[]) =>
    read(modelFallbackFailure("429: slow down", backups)).summary;
  // "slow down" isn't among the rate limit words, so this comes from the status alone.
  const primary = "Your model provider is rate limiting requests. Try again shortly.";
  expect(summary(failed)).toBe(`${primary} Your backup models also failed.`);
  expect(summary(skipped)).toBe(`${primary} No backup model was usable for this request.`);
  expect(summary(skipped, failed)).toBe(
    `${primary} Backup models failed or were unavailable for this request.`,
  );
  // Without backups the text isn't read as a fallback failure, or a sentence about backup models
  // would follow.
  expect(summary()).toBe("The model provider returned an error.");
  // The first error comes first, then a line for each backup with its provider, model and reason.
  expect(read(modelFallbackFailure("429: slow down", [failed])).details).toBe(
    "429: slow down\nopenai m: down",
  );
});

test("tells apart why the server turned a message down", () => {
  const text = " Connect a model to start a run.";
  // The reason is found in a bare string, an Error or any object with a message, despite the
  // leading space.
  expect([text, new Error(text), { message: text }].every(isModelRequiredSendError)).toBe(true);
  expect([null, 7, {}, "other"].some(isModelRequiredSendError)).toBe(false);
  const refusal = { status: 409, data: { reason: "model_image_input_unsupported" } };
  expect(isImageInputConfirmation(Object.assign(new Error("no"), refusal))).toBe(true);
  // Neither the status nor the reason is enough alone: a 409 without data fails, and so does the
  // right reason with a 400.
  expect([null, { status: 409 }, { ...refusal, status: 400 }].some(isImageInputConfirmation)).toBe(
    false,
  );
});

test("the words of a stopped turn are recognised", () => {
  // The description holds a number of its own, so the parser must not mistake its 3 for the count
  // of 12.
  const stop = loopGuardStopText("a with the same input 3 times", 12);
  expect(parseLoopGuardStopText(stop)).toEqual({
    tool: "a with the same input 3 times",
    count: 12,
  });
  // The two parsers differ: this one refuses a trailing newline, while the one for the tool budget
  // accepts space around the text.
  expect(parseLoopGuardStopText(`${stop}\n`)).toBeUndefined();
  expect(parseToolBudgetStopText(` ${toolBudgetStopText(50)}\n`)).toEqual({ limit: 50 });
});
