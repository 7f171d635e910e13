/*
 * Tests the search helpers on text that is easy to get wrong: characters that change length or
 * take two code units, brackets around links, and wildcards inside JSON.
 */
import { expect, test } from "vitest";
import type { SearchHit } from "#contract/account/search.ts";
import {
  dedupeSearchHits,
  escapeJsonSearchWildcards,
  escapeSearchWildcards,
  extractLinksFromText,
  matchesSearchQuery,
  searchHitThreadTarget,
  snippetAroundMatch,
} from "./search.ts";

test("a query matches any field in any case, and an empty one nothing", () => {
  expect(matchesSearchQuery(" ada", undefined, "Countess ADA")).toBe(true);
  expect(matchesSearchQuery("  ", "  ")).toBe(false);
});

test("a snippet surrounds the match without halving a character", () => {
  // The match at 100 gets 40 characters before it, so the snippet runs from 60 to 180.
  const text = `${"a".repeat(100)}X${"b".repeat(199)}`;
  expect(snippetAroundMatch(text, "x")).toBe(`…${text.slice(60, 180)}…`);
  expect(snippetAroundMatch(text.slice(90), "x")).toBe(`${text.slice(90, 210)}…`);
  expect(snippetAroundMatch(text, "no")).toBe(text.slice(0, 120));
  // Each "İ" becomes two code units in lower case, so "x" is found at 120 though it stands at 60.
  const grown = `${"İ".repeat(60)}x${"b".repeat(10)}`;
  expect(snippetAroundMatch(grown, "x")).toBe(`…${grown.slice(20)}`);
  // The match at 61 would start the snippet at 21, in the middle of an emoji, so the start moves
  // back to 20.
  const emoji = `${"😀".repeat(30)}ax${"😀".repeat(60)}`;
  expect(snippetAroundMatch(emoji, "x")).toBe(`…${"😀".repeat(20)}ax${"😀".repeat(39)}…`);
  expect(snippetAroundMatch("😀😀", "", 3)).toBe("😀");
});

// A closing bracket that the link didn't open ends it, and a repeated link is listed once.
test.each([
  ["(see https://a.b/c), and HTTP://d.e.", ["https://a.b/c", "HTTP://d.e"]],
  ["https://a.b/(c_(d)) https://a.b/[1]]", ["https://a.b/(c_(d))", "https://a.b/[1]"]],
  ["(https://a.b)https://c.d https://a.b!", ["https://a.b", "https://c.d"]],
  ["https://a.bhttps://c.d", ["https://a.bhttps://c.d"]],
  ['<https://a.b> "https://c.d" http:// https://]', ["https://a.b", "https://c.d"]],
])("the links of %s", (text, links) => {
  expect(extractLinksFromText(text)).toEqual(links);
});

test("wildcards are searched for as they stand", () => {
  expect(escapeSearchWildcards("5%_\\")).toBe("5\\%\\_\\\\");
  // JSON puts a backslash before the quote and writes the line break as a backslash and "n";
  // escaping then doubles both backslashes.
  expect(escapeJsonSearchWildcards('"\n%')).toBe('\\\\"\\\\n\\%');
});

test("a hit leads to one thread, and is listed once", () => {
  const hit: SearchHit = { kind: "link", botId: "b", title: "", snippet: "", url: "1" };
  const other = { ...hit, url: "2" };
  // The third hit differs from the first only in its snippet, which isn't part of the key.
  expect(dedupeSearchHits([hit, other, { ...hit, snippet: "x" }])).toEqual([hit, other]);
  expect(searchHitThreadTarget(hit)).toEqual({ botId: "b" });
  expect(searchHitThreadTarget({ groupId: "g" })).toEqual({ groupId: "g" });
  for (const broken of [{}, { botId: "b", groupId: "g" }]) {
    expect(() => searchHitThreadTarget(broken)).toThrow("exactly one of a bot or group");
  }
});
