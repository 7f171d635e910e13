/*
 * Runs stored error texts through `describeRunError` and checks that headline, button label and
 * explanation fit together. The time is passed in as `now`, so the results don't hang on the
 * machine's clock.
 */
import { expect, test } from "vitest";
import { t } from "#i18n/t.ts";
import { MISSING_MODEL_RUN_ERROR, MODEL_IMAGE_INPUT_ERROR } from "#shared/runs/run-error-texts.ts";
import { runErrorActionLabel, runErrorWhatHappened } from "./run-error-texts.ts";
import { describeRunError } from "./run-error.ts";

const now = Date.UTC(2026, 0, 1);
/**
 * Gives the stored form, such as `401: {"error":{"message":"Invalid API key"}}`.
 */
const provider = (status: number, message: string) =>
  `${status}: ${JSON.stringify({ error: { message } })}`;

test.each([
  [provider(401, "Invalid API key"), "Replace key", /refused the key/],
  [MISSING_MODEL_RUN_ERROR, "Add Model", /couldn't finish/],
  [MODEL_IMAGE_INPUT_ERROR, "Change model", /couldn't serve the model/],
  [provider(429, "Rate limit exceeded"), null, /too many requests/],
])("%s is mended by: %s", (text, label, happened) => {
  const error = describeRunError(text, { now });
  // Braces would mean raw JSON or an unfilled placeholder; "Your " would mean a provider name that
  // `inWords` hadn't shortened.
  expect(error.summary).not.toMatch(/[{}]|Your /);
  expect(runErrorActionLabel(t, error)).toBe(label);
  expect(runErrorWhatHappened(t, error)).toMatch(happened);
});

test("tells when a limit ends, until it has", () => {
  const text = provider(402, "Daily limit reached. Resets 2026-01-05T00:00:00Z");
  const error = describeRunError(text, { now });
  expect(error.resetAt).toBe(Date.UTC(2026, 0, 5));
  expect(error.summary).toMatch(/ Resets Jan 5\.$/);
  expect(describeRunError(text, { now, reset: false }).summary).not.toContain("Resets");
  // One day after the reset, the same text must yield neither the time nor the words about it.
  const later = describeRunError(text, { now: Date.UTC(2026, 0, 6) });
  expect(later.resetAt).toBeUndefined();
  expect(later.summary).not.toContain("Resets");
});
