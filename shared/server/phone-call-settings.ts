/** Reads a record such as a server's environment. */
export function phoneCallSettings(values: Readonly<Record<string, string | undefined>> = {}) {
  function positive(key: string, fallback: number) {
    // A missing key becomes NaN and a blank one 0, so both end in the fallback, as do negative and
    // infinite values. Fractions are kept.
    const value = Number(values[key]);
    return Number.isFinite(value) && value > 0 ? value : fallback;
  }
  return {
    phoneCallsEnabled: values["PHONE_CALLS_ENABLED"] === "true",
    phoneCallCooldownMinutes: positive("PHONE_CALL_COOLDOWN_MINUTES", 2),
    phoneCallRingSeconds: positive("PHONE_CALL_RING_SECONDS", 45),
  };
}
