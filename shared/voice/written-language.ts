/**
 * Each script's words, and the languages that it may stand for, the likeliest first. Latin letters
 * leave that to the words. A Chinese or Japanese character is about a word.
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

/** Other languages in Latin letters have few of these. */
const english = new Set(
  "the and of to is are it this that with for you your what here hello".split(" "),
);
/** Of the words of an English text, at least. */
const ENGLISH_SHARE = 0.1;

/**
 * The language that a text is written in: the reader's own, given as a tag, unless its script or its
 * words tell that it's another. Nothing where it's English, or may be.
 */
export function writtenLanguage(text: string, own: string): string | undefined {
  const [ownLanguage = ""] = own.split("-", 1);
  const isOwn = (tag: string) => tag.startsWith(ownLanguage);
  const wordsOf = (words: RegExp) => text.match(words) ?? [];
  const found = scripts.map(({ words, languages }) => ({ words: wordsOf(words), languages }));
  const { words, languages } = found.reduce((most, each) =>
    each.words.length > most.words.length ? each : most,
  );
  if (languages.length === 0) {
    const common = words.filter((word) => english.has(word.toLowerCase()));
    const isEnglish = common.length > words.length * ENGLISH_SHARE;
    return isEnglish || scripts.some((script) => script.languages.some(isOwn)) ? undefined : own;
  }
  const isJapanese =
    languages.includes("ja-JP") && wordsOf(kana).length > words.length * KANA_SHARE;
  const possible = isJapanese ? ["ja-JP"] : languages;
  return possible.some(isOwn) ? own : possible[0];
}
