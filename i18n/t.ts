import { useSyncExternalStore } from "react";
import { createStore } from "#shared/state/store.ts";
import type { UiLocale } from "./locales.ts";
import { messagesOf } from "./messages.ts";

export type TextValues = Record<string, string | number | boolean>;

export type Translate = typeof t;

let activeLocale: UiLocale = "en";

/** The key of a text is the English text itself; one that a table lacks shows in English. */
export function t(text: string, values?: TextValues): string {
  const messages = messagesOf(activeLocale);
  const translated = Object.hasOwn(messages, text) ? messages[text]! : text;
  if (!values) return translated;
  return translated.replace(/\{([A-Za-z0-9_]+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : placeholder,
  );
}

export const getActiveUiLocale = (): UiLocale => activeLocale;

/**
 * The React Compiler keeps what a function has answered for as long as the function stays the same.
 * So components take theirs from `useI18n`, and each language brings a new one.
 */
const translate = createStore<Translate>((text, values) => t(text, values));

export const subscribeI18n = translate.subscribe;

/** Neither loaded nor stored: `setUiLocale` is what the language screen calls. */
export function activateUiLocale(locale: UiLocale): UiLocale {
  activeLocale = locale;
  translate.set((text, values) => t(text, values));
  return locale;
}

/** Draws a screen again when the language changes. */
export function useI18n() {
  const own = useSyncExternalStore(subscribeI18n, translate.read, translate.read);
  return { locale: activeLocale, t: own };
}
