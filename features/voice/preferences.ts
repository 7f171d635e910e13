import { secureStore } from "#platform/device/secure-store.ts";

export const DEVICE_VOICE_KEY = "velmorix.device-voice";
export const CALL_SOUNDS_KEY = "velmorix.call-sounds";
export const WAIT_SOUND_KEY = "velmorix.wait-sound";

/**
 * Read anew for each use. Both fail when the key store does, so that the settings screen can say so. What
 * was chosen is in force all the same, for as long as the app runs.
 */
function deviceSwitch(key: string, isOnAtFirst: boolean) {
  const changed = isOnAtFirst ? "0" : "1";
  let chosen: boolean | undefined;
  return {
    load: async (): Promise<boolean> =>
      chosen ?? ((await secureStore.read(key)) === changed) !== isOnAtFirst,
    async save(isOn: boolean): Promise<void> {
      chosen = isOn;
      await (isOn === isOnAtFirst ? secureStore.remove(key) : secureStore.write(key, changed));
    },
  };
}

export const { load: loadDeviceVoiceEnabled, save: saveDeviceVoiceEnabled } = deviceSwitch(
  DEVICE_VOICE_KEY,
  false,
);
export const { load: loadCallSoundsEnabled, save: saveCallSoundsEnabled } = deviceSwitch(
  CALL_SOUNDS_KEY,
  true,
);
export const { load: loadWaitSoundEnabled, save: saveWaitSoundEnabled } = deviceSwitch(
  WAIT_SOUND_KEY,
  true,
);

/** For those who act on a preference: one that can't be read counts as on. */
export const isOnOrUnreadable = (load: () => Promise<boolean>) => load().catch(() => true);
