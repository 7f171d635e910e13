/**
 * Each script's words, and the languages that it may stand for, the likeliest first. Latin letters
 * tell nothing. A Chinese or Japanese character is about a word.
 */
const scripts: readonly { words: RegExp; languages: readonly string[] }[] = [
  { words: /[a-z\u00c0-\u024f]+/gi, languages: [] },
  { words: /[\u3041-\u30fa\u3400-\u9fff]/g, languages: ["zh-CN", "ja-JP"] },
  { words: /[\uac00-\ud7af]+/g, languages: ["ko-KR"] },
  {
    words: /[\u0400-\u04ff]+/g,
    languages: "ru-RU uk-UA bg-BG sr-RS mk-MK be-BY kk-KZ ky-KG mn-MN tg-TJ".split(" "),
  },
  { words: /[\u0370-\u03ff]+/g, languages: ["el-GR"] },
  { words: /[\u0590-\u05ff]+/g, languages: ["he-IL"] },
  { words: /[\u0600-\u06ff]+/g, languages: ["ar-SA", "fa-IR", "ur-PK"] },
  { words: /[\u0e00-\u0e7f]+/g, languages: ["th-TH"] },
  { words: /[\u0900-\u097f]+/g, languages: ["hi-IN", "mr-IN", "ne-NP"] },
];
const kana = /[\u3041-\u30fa]/g;
/** Of the characters of a Japanese text, at least. A Chinese one may quote a word. */
const KANA_SHARE = 0.15;

/** The language that a text is written in, where its script tells that it isn't the reader's own. */
export function writtenLanguage(text: string, own: string): string | undefined {
  const countOf = (words: RegExp) => text.match(words)?.length ?? 0;
  const found = scripts.map(({ words, languages }) => ({ count: countOf(words), languages }));
  const { count, languages } = found.reduce((most, each) =>
    each.count > most.count ? each : most,
  );
  const isJapanese = languages.includes("ja-JP") && countOf(kana) > count * KANA_SHARE;
  const possible = isJapanese ? ["ja-JP"] : languages;
  return possible.some((tag) => tag.startsWith(own)) ? undefined : possible[0];
}
