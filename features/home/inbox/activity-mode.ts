import { createStoredPreference } from "#client/stores/stored-preference.ts";

export const ACTIVITY_MODE_KEY = "velmorix.activity-mode";

/** Whether the inbox shows what the bots are doing. */
const preference = createStoredPreference(
  "activity",
  ACTIVITY_MODE_KEY,
  (stored) => stored === "1",
  (isOn) => (isOn ? "1" : null),
);

export const loadActivityMode = preference.load;
export const saveActivityMode = preference.set;
