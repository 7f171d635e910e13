import { useI18n } from "#i18n/t.ts";
import { useLoad } from "#ui/hooks/use-load.ts";

/** A preference of this device, read on each focus. `isOn` is unknown until a read has succeeded. */
export function useDeviceSwitch(
  load: () => Promise<boolean>,
  save: (isOn: boolean) => Promise<void>,
  enabled: boolean,
) {
  const { t } = useI18n();
  const stored = useLoad(load, { enabled, fallback: t("Could not load voice settings") });

  /** Shown at once, and taken back when the device can't store it. */
  async function set(isOn: boolean) {
    stored.set(() => isOn);
    await save(isOn).catch((failure: unknown) => {
      stored.set(() => !isOn);
      throw new Error(t("Could not save that preference"), { cause: failure });
    });
  }

  return { isOn: stored.data, error: stored.error, set };
}
