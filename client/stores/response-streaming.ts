/*
 * Keeps one setting of this device as a stored preference and hands out its functions under names
 * of their own.
 */
import {
  normalizeResponseStreamingPreference,
  RESPONSE_STREAMING_STORAGE_KEY,
  responseStreamingEnabled,
} from "#shared/thread/streaming-preference.ts";
import { createStoredPreference } from "./stored-preference.ts";

/** Whether replies are shown while they are being written. */
const preference = createStoredPreference(
  "streaming",
  RESPONSE_STREAMING_STORAGE_KEY,
  normalizeResponseStreamingPreference,
);

export const loadResponseStreamingPreference = preference.load;
export const setResponseStreamingPreference = preference.set;
export const subscribeResponseStreaming = preference.subscribe;
export const getCachedResponseStreamingPreference = preference.current;
/**
 * Worked out at each call, so it follows the latest load or choice; before the first load it rests
 * on the default.
 */
export const getCachedResponseStreamingEnabled = (): boolean =>
  responseStreamingEnabled(preference.current());
