/*
 * Tests the single retry after an identity confirmation: when it happens, how often the user is
 * asked and which error reaches the caller.
 */
import { expect, test } from "vitest";
import { runWithIdentityConfirmation } from "./security.ts";

const refusal = { code: "IDENTITY_CONFIRMATION_REQUIRED" };

/** An action that fails with the given errors in turn, then succeeds. */
function failing(...errors: unknown[]) {
  return async () => {
    // Each call uses up one error from the rest array, which is this function's own copy, so the
    // caller's list stays whole.
    if (errors.length > 0) throw errors.shift();
    return "done";
  };
}

test("a refused action runs again once the user has confirmed it", async () => {
  expect(await runWithIdentityConfirmation(failing(refusal), () => true)).toBe("done");
});

test.each([
  { name: "another error", errors: [new Error("offline")], confirmed: true, asked: 0 },
  { name: "no confirmation", errors: [refusal], confirmed: false, asked: 1 },
  {
    name: "a second refusal",
    errors: [refusal, { ...refusal, second: true }],
    confirmed: true,
    asked: 1,
  },
])("fails after $name", async ({ errors, confirmed, asked }) => {
  const last = errors.at(-1);
  let asks = 0;
  const result = runWithIdentityConfirmation(failing(...errors), () => {
    asks += 1;
    return confirmed;
  });
  // `toBe` compares identity, so after two refusals the second error must arrive, not the first.
  await expect(result).rejects.toBe(last);
  expect(asks).toBe(asked);
});
