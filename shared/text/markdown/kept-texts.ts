/** A private-use character: it encloses the number of a text that has been put aside. */
const mark = "\uE000";

export interface KeptTexts {
  /** Puts aside the marks that the source itself contains, so that none passes for ours. */
  guard: (source: string) => string;
  /** Puts a text aside and gives what to write in its place. */
  keep: (text: string) => string;
  restore: (text: string) => string;
}

/** Texts that the passes over the markdown must not touch. */
export function keepTexts(): KeptTexts {
  const texts = [mark];
  const placeholder = (index: number) => `${mark}${index}${mark}`;
  const restore = (text: string): string =>
    text.replace(/\uE000(\d+)\uE000/g, (_, index: string) =>
      index === "0" ? mark : restore(texts[Number(index)] ?? ""),
    );
  return {
    guard: (source) => source.replaceAll(mark, placeholder(0)),
    keep: (text) => placeholder(texts.push(text) - 1),
    restore,
  };
}
