/** Whether replies are shown while they are being written. */
export type ResponseStreamingPreference = "on" | "off";

export const RESPONSE_STREAMING_STORAGE_KEY = "tovela.responseStreaming";

/**
 * Anything but "on" counts as off, a missing value included. Case and outer blanks don't matter: "
 * ON " gives "on", "true" gives "off".
 */
export function normalizeResponseStreamingPreference(
  stored?: string | null,
): ResponseStreamingPreference {
  return stored?.trim().toLowerCase() === "on" ? "on" : "off";
}

export function responseStreamingEnabled(preference: ResponseStreamingPreference = "off"): boolean {
  return preference === "on";
}
