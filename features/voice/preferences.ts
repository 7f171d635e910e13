import { secureStore } from "#platform/device/secure-store.ts";

// These are read anew for each use, and fail when the key store does: the settings screen says so
// and takes the change back, which a `createStoredPreference` would hide from it.

export const DEVICE_VOICE_KEY = "velmorix.device-voice";
export const CALL_SOUNDS_KEY = "velmorix.call-sounds";
export const WAIT_SOUND_KEY = "velmorix.wait-sound";

export const loadDeviceVoiceEnabled = async () =>
  (await secureStore.read(DEVICE_VOICE_KEY)) === "1";
export const saveDeviceVoiceEnabled = (isOn: boolean) => save(DEVICE_VOICE_KEY, isOn ? "1" : null);

export const loadCallSoundsEnabled = async () => (await secureStore.read(CALL_SOUNDS_KEY)) !== "0";
export const saveCallSoundsEnabled = (isOn: boolean) => save(CALL_SOUNDS_KEY, isOn ? null : "0");

export const loadWaitSoundEnabled = async () => (await secureStore.read(WAIT_SOUND_KEY)) !== "0";
export const saveWaitSoundEnabled = (isOn: boolean) => save(WAIT_SOUND_KEY, isOn ? null : "0");

/** For those who act on a preference: one that can't be read counts as on. */
export const isOnOrUnreadable = (load: () => Promise<boolean>) => load().catch(() => true);

const save = (key: string, value: string | null) =>
  value === null ? secureStore.remove(key) : secureStore.write(key, value);
