/*
 * Checks the translations against each other and against the texts that the app's code really
 * uses. The tables are loaded once, before the tests are defined, and the code is parsed once for
 * the second group. Most tests gather their faults into a list and expect it to be empty, so one
 * run reports them all together with what to do.
 */
import { describe, expect, test } from "vitest";
import { ADDED_TEXTS } from "./added-texts.ts";
import { type Messages, TABLES } from "./messages.ts";
import { ZH_ACTIVITY_MESSAGES } from "./tables/zh-cn-activity.ts";
import { readTextsInCode } from "./texts-in-code.fixture.ts";

const tables: Record<string, Messages> = Object.fromEntries(
  await Promise.all(Object.entries(TABLES).map(async ([locale, load]) => [locale, await load()])),
);
/**
 * Starting from the German keys is enough: a key that German lacks can't be in every table.
 */
const inEveryTable = Object.keys(tables["de"]!).filter((key) =>
  Object.values(tables).every((table) => Object.hasOwn(table, key)),
);
const added = Object.keys(ADDED_TEXTS);
/**
 * Keys of `ZH_ACTIVITY_MESSAGES` count even where another table lacks them; `t` shows the English
 * text there.
 */
const keys = new Set([...inEveryTable, ...Object.keys(ZH_ACTIVITY_MESSAGES), ...added]);

/**
 * Broken pieces such as "{name" or a lone "}" match too, so a damaged placeholder shows up as a
 * difference. Sorting lets a translation change the order: "{n} {unit}" and "{unit} {n}" both give
 * "{n},{unit}".
 */
const placeholders = (text: string) => (text.match(/\{\w*\}?|\}/g) ?? []).toSorted().join();
/**
 * The dot matches no line break and the last character can't be a blank, so empty, multi-line and
 * trailing-space values all fail.
 */
const isSound = (key: string, value: string) =>
  /^.*\S$/.test(value) && placeholders(value) === placeholders(key);

const plainMarks = (text: string) =>
  text.replaceAll("’", "'").replace(/[“”]/g, '"').replaceAll("…", "...").replace(/[–—]/g, "-");
/**
 * Looser than `plainMarks`: case, blanks and punctuation go too, so "Page not found." finds the
 * key "Page not found". Braces stay, to keep placeholders apart from plain words.
 */
const letters = (text: string) => text.toLowerCase().replace(/[^\p{L}\d{}]/gu, "");

function advice(text: string): string {
  // `readTextsInCode` puts this mark where a template literal has an expression.
  if (text.includes("${…}")) return 'Use a placeholder: t("Delete {name}?", { name }).';
  const near = [...inEveryTable, ...added].filter((key) => letters(key) === letters(text));
  const instead =
    near.length > 0
      ? `If you mean "${near.join('" or "')}", write it letter for letter.`
      : "If a key of i18n/tables/de.ts says the same, use that.";
  const entry = `${JSON.stringify(text)}: { de: "", ja: "", nl: "", ru: "", "zh-CN": "", "zh-TW": "" },`;
  return `${instead}\nElse add this to i18n/added-texts.ts, in alphabetical order, and fill it in:\n  ${entry}`;
}

/** As one text, so that a failure prints each fault whole. */
const listed = (faults: string[]) => [...new Set(faults)].join("\n\n");

describe("the tables", () => {
  // Beyond the keys that they share, some hold a few that no screen asks for.
  test("keep their keys: a new text belongs in i18n/added-texts.ts", () => {
    const sizes = Object.entries(tables).map(([locale, table]) => [
      locale,
      Object.keys(table).length,
    ]);
    // The counts are exact, so a key added to or removed from any table fails here.
    expect({ shared: inEveryTable.length, ...Object.fromEntries(sizes) }).toEqual({
      shared: 1040,
      de: 1041,
      ja: 1077,
      nl: 1041,
      ru: 1073,
      "zh-CN": 1216,
      "zh-TW": 1087,
    });
  });

  test("every translation has its key's placeholders, and is one line of text", () => {
    const entries = [
      ...Object.entries(tables).flatMap(([locale, table]) =>
        Object.entries(table).map(([key, value]) => ({ locale, key, value })),
      ),
      ...Object.entries(ADDED_TEXTS).flatMap(([key, all]) =>
        Object.entries(all).map(([locale, value]) => ({ locale, key, value })),
      ),
    ];
    expect(entries.filter(({ key, value }) => !isSound(key, value))).toEqual([]);
  });

  test("added texts are new, and in alphabetical order", () => {
    const { compare } = new Intl.Collator("en");
    const faults = added.flatMap((key, index) => {
      const where = `i18n/added-texts.ts: "${key}"`;
      if (inEveryTable.includes(key)) return `${where} is in the tables already. Remove it here.`;
      // Finds the first earlier key that sorts after this one. If "Messages" stood before "Message
      // actions", the latter would be told to move above it.
      const later = added.slice(0, index).find((other) => compare(other, key) > 0);
      return later === undefined ? [] : `${where} belongs above "${later}". Move it there.`;
    });
    expect(listed(faults)).toBe("");
  });
});

describe("the code", () => {
  const { strings, handedToT } = readTextsInCode();

  test("every text handed to t is a key", () => {
    // Without a minimum, a scan that found no calls at all would pass.
    expect(handedToT.length).toBeGreaterThan(300);
    const faults = handedToT
      .filter(({ text }) => text !== "" && !keys.has(text))
      .map(({ text, place }) => `${place}: "${text}" has no translations.\n${advice(text)}`);
    expect(listed(faults)).toBe("");
  });

  // Many texts reach `t` by ways that can't be followed here, such as a prop or a loop.
  test("no text misses a key by an apostrophe, a quotation mark, a dash or an ellipsis", () => {
    // Maps each key's simplified form to its real spelling. With "can’t" in a key, a string with
    // "can't" meets it here and is reported, unless that string is a key itself.
    const byPlainMarks = new Map([...keys].map((key) => [plainMarks(key), key]));
    const faults = strings.flatMap(({ text, place }) => {
      const key = byPlainMarks.get(plainMarks(text));
      return key === undefined || keys.has(text) ? [] : `${place}: write "${key}" for "${text}".`;
    });
    expect(listed(faults)).toBe("");
  });

  test("every added text is in use", () => {
    // Looks at all string literals, not just those traced to `t`, since a text may get there
    // through a prop.
    const inCode = new Set(strings.map(({ text }) => text));
    const faults = added
      .filter((key) => !inCode.has(key))
      .map((key) => `i18n/added-texts.ts: no code holds "${key}". Remove the entry.`);
    expect(listed(faults)).toBe("");
  });
});
