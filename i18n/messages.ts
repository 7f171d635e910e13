import type { TranslatedLocale, UiLocale } from "./locales.ts";

/** From the English text to the translation. */
export type Messages = Readonly<Record<string, string>>;

/** Each table is a script of its own: the app starts without any, and loads only the one in use. */
export const TABLES: Record<TranslatedLocale, () => Promise<Messages>> = {
  de: async () => (await import("./tables/de.ts")).DE_MESSAGES,
  ja: async () => (await import("./tables/ja.ts")).JA_MESSAGES,
  nl: async () => (await import("./tables/nl.ts")).NL_MESSAGES,
  ru: async () => (await import("./tables/ru.ts")).RU_MESSAGES,
  "zh-CN": async () => (await import("./tables/zh-cn.ts")).ZH_MESSAGES,
  "zh-TW": async () => (await import("./tables/zh-tw.ts")).ZH_TW_MESSAGES,
};

const none: Messages = {};
const loaded = new Map<UiLocale, Messages>();

/** Empty for English, and until `loadMessages` has finished. */
export const messagesOf = (locale: UiLocale): Messages => loaded.get(locale) ?? none;

/** Can fail in a browser, which fetches the table from where the app came. */
export async function loadMessages(locale: UiLocale): Promise<void> {
  if (locale === "en" || loaded.has(locale)) return;
  const [table, { ADDED_TEXTS }] = await Promise.all([
    TABLES[locale](),
    import("./added-texts.ts"),
  ]);
  const added = Object.entries(ADDED_TEXTS).map(([text, all]) => [text, all[locale]] as const);
  loaded.set(locale, { ...table, ...Object.fromEntries(added) });
}
