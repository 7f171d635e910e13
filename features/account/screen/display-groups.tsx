/*
 * Offers the settings for how the app looks and behaves on this device: appearance, language, and
 * two switches behind an "Advanced" row. The values shown come from shared stores or the i18n
 * hook, not from copies held here. A choice goes to the store's setter, and the control follows
 * when the store reports the change. Each setter also gets the callback from `useSayNotKept`.
 */
import { useRouter } from "expo-router";
import { useState, useSyncExternalStore } from "react";
import { showFailure } from "#client/errors/show-failure.ts";
import {
  getCachedRemoteImagesEnabled,
  setRemoteImagesPreference,
  subscribeRemoteImages,
} from "#client/stores/remote-images.ts";
import {
  getCachedResponseStreamingEnabled,
  setResponseStreamingPreference,
  subscribeResponseStreaming,
} from "#client/stores/response-streaming.ts";
import { UI_LOCALE_LABELS } from "#i18n/locales.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeSegmentedControl } from "#ui/controls/segmented.tsx";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsSwitch } from "#ui/settings/settings-switch.tsx";
import { setAppearancePreference, useAppearancePreference } from "#ui/theme/appearance.ts";

/** On a full device a choice looks as if it had been kept, but goes with the app. */
function useSayNotKept() {
  const { t } = useI18n();
  return () => showFailure(t("Could not save that preference"), undefined);
}

/**
 * The control has no state of its own: it shows the preference from the store, so a change made
 * elsewhere appears here as well.
 */
export function AppearanceSection() {
  const { t } = useI18n();
  const preference = useAppearancePreference();
  const sayNotKept = useSayNotKept();
  return (
    <SettingsSection label={t("Appearance")}>
      <NativeSegmentedControl
        accessibilityLabel={t("Appearance")}
        options={[
          { value: "system", label: t("System") },
          { value: "light", label: t("Light") },
          { value: "dark", label: t("Dark") },
        ]}
        value={preference}
        onChange={(chosen) => void setAppearancePreference(chosen, sayNotKept)}
      />
    </SettingsSection>
  );
}

/**
 * Shows the label of the locale in use; the choice itself is made on the "/language" route.
 */
export function LanguageGroup() {
  const { t, locale } = useI18n();
  const router = useRouter();
  return (
    <SettingsGroup>
      <SettingsRow
        title={t("Language")}
        value={UI_LOCALE_LABELS[locale]}
        chevron
        onPress={() => router.navigate("/language")}
      />
    </SettingsGroup>
  );
}

export function AdvancedGroup() {
  const { t } = useI18n();
  // Kept only in this component, so the switches are folded away again after each new mount.
  const [isOpen, setOpen] = useState(false);
  const sayNotKept = useSayNotKept();
  // The subscribe and read functions are passed as they are, not wrapped in new arrows. A new
  // subscribe function on each render would make React unsubscribe and subscribe again every time.
  const streams = useSyncExternalStore(
    subscribeResponseStreaming,
    getCachedResponseStreamingEnabled,
  );
  // Subscribed to even while the group is folded, because hooks can't be called conditionally.
  const loadsImages = useSyncExternalStore(subscribeRemoteImages, getCachedRemoteImagesEnabled);
  return (
    <SettingsGroup>
      <SettingsRow
        title={t("Advanced")}
        chevron={isOpen ? "down" : "right"}
        accessibilityState={{ expanded: isOpen }}
        onPress={() => setOpen(!isOpen)}
      />
      {isOpen ? (
        <SettingsSwitch
          label={t("Stream replies")}
          value={streams}
          onChange={(isOn) => void setResponseStreamingPreference(isOn ? "on" : "off", sayNotKept)}
        />
      ) : null}
      {isOpen ? (
        <SettingsSwitch
          label={t("Load web images automatically")}
          value={loadsImages}
          onChange={(isOn) => void setRemoteImagesPreference(isOn ? "on" : "off", sayNotKept)}
        />
      ) : null}
    </SettingsGroup>
  );
}
