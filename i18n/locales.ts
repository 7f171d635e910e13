/** In the order in which the language screen lists them. */
export const UI_LOCALES = ["en", "zh-CN", "zh-TW", "ru", "de", "nl", "ja"] as const;
export type UiLocale = (typeof UI_LOCALES)[number];

/** English stands in the code itself; the others have a table. */
export type TranslatedLocale = Exclude<UiLocale, "en">;

/** Each in its own language. */
export const UI_LOCALE_LABELS: Record<UiLocale, string> = {
  en: "English",
  "zh-CN": "简体中文",
  "zh-TW": "繁體中文",
  ru: "Русский",
  de: "Deutsch",
  nl: "Nederlands",
  ja: "日本語",
};
