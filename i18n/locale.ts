import { deviceLocale } from "#platform/device/locale.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { appState } from "#platform/runtime/app-state.ts";
import { appUpdates } from "#platform/runtime/updates.ts";
import { matchUiLocale, textDirectionForLocale } from "#shared/account/locales.ts";
import { UI_LOCALES, type UiLocale } from "./locales.ts";
import { loadMessages } from "./messages.ts";
import { activateUiLocale, getActiveUiLocale } from "./t.ts";

export const UI_LOCALE_STORAGE_KEY = "velmorix.uiLocale";

/** Changes are applied in the order asked for. */
let changes: Promise<unknown> = Promise.resolve();
let isReloading = false;

export const normalizeUiLocale = (tag: string): UiLocale => matchUiLocale(tag, UI_LOCALES);

/** For dates and numbers. */
export const dateLocaleForUi = (locale: UiLocale = getActiveUiLocale()): string =>
  locale === "en" ? "en-US" : locale;

export const htmlLangForLocale = (locale: UiLocale): string => locale;

/** What was chosen here counts, even when we no longer know it; then the server's; then the device's. */
export function resolveUiLocale({
  stored,
  envDefault,
  deviceLanguage,
}: {
  stored?: string | null | undefined;
  envDefault?: string | undefined;
  deviceLanguage?: string | undefined;
}): UiLocale {
  return normalizeUiLocale(stored || envDefault || deviceLanguage || "en");
}

/** The language in which the device writes dates. */
export function resolveMobileUiLocale(): string {
  try {
    return new Intl.DateTimeFormat().resolvedOptions().locale || "en";
  } catch {
    return "en";
  }
}

function preferredLanguage(): string {
  try {
    return deviceLocale.languages()[0] || resolveMobileUiLocale();
  } catch {
    return resolveMobileUiLocale();
  }
}

function inOrder(change: () => Promise<UiLocale>): Promise<UiLocale> {
  const result = changes.then(change);
  changes = result.catch(() => {});
  return result;
}

/** Before the first screen: the language chosen in an earlier launch, or else the device's. */
export const bootstrapI18n = (): Promise<UiLocale> =>
  inOrder(async () => {
    const stored = await secureStore.read(UI_LOCALE_STORAGE_KEY).catch(() => null);
    const locale = resolveUiLocale({ stored, deviceLanguage: preferredLanguage() });
    try {
      await loadMessages(locale);
    } catch {
      // The stored choice stays, and the next start tries again.
      return applyLocale(getActiveUiLocale());
    }
    return applyLocale(locale);
  });

/** The device's language may change while the app is away. Returns what ends the watch. */
export const followDeviceLanguage = (): (() => void) =>
  appState.onChange((state) => {
    if (state === "active") void bootstrapI18n();
  });

function applyLocale(locale: UiLocale) {
  if (locale !== getActiveUiLocale()) activateUiLocale(locale);
  deviceLocale.speakAs(htmlLangForLocale(locale));
  try {
    applyMobileUiDirection(htmlLangForLocale(locale));
  } catch {} // The texts are right; the layout follows at the next start.
  return locale;
}

/** When it can't be stored, the choice holds until the app ends. */
export const persistUiLocale = (locale: UiLocale): Promise<void> =>
  secureStore.write(UI_LOCALE_STORAGE_KEY, locale).catch(() => {});

/** Fails, and changes nothing, when the language's table can't be loaded. */
export const setUiLocale = (locale: UiLocale): Promise<UiLocale> =>
  inOrder(async () => {
    await loadMessages(locale);
    await persistUiLocale(locale);
    return applyLocale(locale);
  });

/** True for right to left. A layout that has to turn round needs the app to start again. */
export function applyMobileUiDirection(locale = "en"): boolean {
  const isRightToLeft = textDirectionForLocale(locale) === "rtl";
  if (deviceLocale.isRightToLeft() === isRightToLeft) return isRightToLeft;
  deviceLocale.forceRightToLeft(isRightToLeft);
  if (!isReloading) {
    isReloading = true;
    setTimeout(() => {
      appUpdates.reload("ui-direction").catch(() => (isReloading = false));
    });
  }
  return isRightToLeft;
}

export function resetI18n(locale: UiLocale = "en"): void {
  changes = Promise.resolve();
  activateUiLocale(locale);
}
