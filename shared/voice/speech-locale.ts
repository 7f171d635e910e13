const tags = new Map(
  Object.entries({
    en: "en-US",
    de: "de-DE",
    es: "es-ES",
    fr: "fr-FR",
    he: "he-IL",
    hi: "hi-IN",
    ja: "ja-JP",
    ko: "ko-KR",
    nl: "nl-NL",
    "pt-BR": "pt-BR",
    ru: "ru-RU",
    tr: "tr-TR",
    "zh-CN": "zh-CN",
    "zh-TW": "zh-TW",
  }),
);

/** The language that speech recognition listens for, given that of the interface. */
export const speechLocaleTag = (locale: string): string | undefined => tags.get(locale);
