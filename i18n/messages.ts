import type { UiLocale } from "./locales.ts";

export type Messages = Readonly<Record<string, string>>;

const none: Messages = {};

/** From the English text to the translation. English has none. */
const tables: Partial<Record<UiLocale, Messages>> = {};

export const messagesOf = (locale: UiLocale): Messages => tables[locale] ?? none;
