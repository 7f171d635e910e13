import { resumeLiveNotifications } from "#client/notifications/live-notifications.ts";
import { currentApiBase } from "#client/session/server.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { setUiLocale } from "#i18n/locale.ts";
import { UI_LOCALE_LABELS, UI_LOCALES, type UiLocale } from "#i18n/locales.ts";
import { useI18n } from "#i18n/t.ts";
import { Checkmark } from "#ui/controls/symbol.tsx";
import { useAction } from "#ui/hooks/use-action.ts";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsError } from "#ui/settings/settings-status.tsx";

export function Language() {
  const { t, locale: active } = useI18n();
  const { isBusy, error, run } = useAction();

  function choose(locale: UiLocale) {
    if (locale !== active) void run(() => changeLanguage(locale));
  }

  return (
    <SettingsPage>
      <SettingsSection>
        <SettingsGroup accessibilityLabel={t("Language")}>
          {UI_LOCALES.map((locale) => (
            <SettingsRow
              key={locale}
              {...{ lang: locale }}
              title={UI_LOCALE_LABELS[locale]}
              endSymbol={locale === active ? <Checkmark /> : null}
              // Not `disabled`, which would take the keyboard's focus off the row that was chosen.
              accessibilityState={{ selected: locale === active, disabled: isBusy }}
              dimmed={isBusy}
              onPress={() => choose(locale)}
            />
          ))}
        </SettingsGroup>
        <SettingsError text={error && t("Could not change language")} />
      </SettingsSection>
    </SettingsPage>
  );
}

async function changeLanguage(locale: UiLocale) {
  await setUiLocale(locale);
  // The notification service writes texts too. If this fails, the next start tells it.
  const apiBase = currentApiBase();
  const token = await loadSessionToken();
  await resumeLiveNotifications(apiBase, token, selectedSpaceId() ?? "").catch(() => {});
}
