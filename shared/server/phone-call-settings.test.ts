/*
 * Checks that "1" doesn't enable calls, a fraction is kept, and zero gives the default.
 */
import { expect, test } from "vitest";
import { phoneCallSettings } from "./phone-call-settings.ts";

test("unusable call settings give the defaults", () => {
  const values = {
    PHONE_CALLS_ENABLED: "1",
    PHONE_CALL_COOLDOWN_MINUTES: "1.5",
    PHONE_CALL_RING_SECONDS: "0",
  };
  expect(Object.values(phoneCallSettings(values))).toEqual([false, 1.5, 45]);
});
