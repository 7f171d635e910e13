import { showFailure } from "#client/errors/show-failure.ts";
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

  /** In force at once, also on a full device. There it goes with the app. */
  async function set(isOn: boolean) {
    stored.set(() => isOn);
    await save(isOn).catch(() => showFailure(t("Could not save that preference"), undefined));
  }

  return { isOn: stored.data, error: stored.error, set };
}
