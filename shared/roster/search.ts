/*
 * Matches queries against text, cuts snippets, collects links and prepares search hits for a list.
 * Matching and snippets both compare trimmed, lower-cased text, so a query finds the same thing in
 * both. The functions share no state, and hits are told apart by a key built from what they point
 * to.
 */
import type { SearchHit } from "#contract/account/search.ts";
import { textBoundary, truncatePlainText } from "../text/plain-text.ts";

/** An empty query matches nothing. */
export function matchesSearchQuery(
  query: string,
  ...fields: readonly (string | null | undefined)[]
): boolean {
  const wanted = query.trim().toLowerCase();
  return wanted !== "" && fields.some((field) => field?.toLowerCase().includes(wanted));
}

/** Some characters grow when they are lower-cased, and shift all that follow. */
function indexBeforeLowerCase(text: string, lowerCaseIndex: number): number {
  let index = 0;
  let lowerCaseEnd = 0;
  // Goes by whole characters, not code units. With two "İ" before an "x", the lower-case index 4
  // leads back to 2.
  for (const character of text) {
    lowerCaseEnd += character.toLowerCase().length;
    if (lowerCaseEnd > lowerCaseIndex) break;
    index += character.length;
  }
  return index;
}

export function snippetAroundMatch(text: string, query: string, width = 120): string {
  const wanted = query.trim().toLowerCase();
  const lowerCase = text.toLowerCase();
  const found = wanted === "" ? -1 : lowerCase.indexOf(wanted);
  if (found === -1) return truncatePlainText(text, width);
  // An index in the lower-cased text fits the original only while nothing has changed in length.
  const match = lowerCase.length === text.length ? found : indexBeforeLowerCase(text, found);
  const start = textBoundary(text, Math.max(0, match - 40));
  // The width counts from the start of the snippet and leaves out the ellipses.
  const end = textBoundary(text, Math.min(text.length, start + width));
  return `${start > 0 ? "…" : ""}${text.slice(start, end)}${end < text.length ? "…" : ""}`;
}

/** Where a link ends: at a character that links don't have, or a bracket that it didn't open. */
function linkEnd(text: string, start: number): number {
  let round = 0;
  let square = 0;
  for (let at = start; at < text.length; at += 1) {
    const character = text.charAt(at);
    if (/[\s<>"']/.test(character)) return at;
    if (character === "(") round += 1;
    if (character === ")") round -= 1;
    if (character === "[") square += 1;
    if (character === "]") square -= 1;
    // In "(c_(d)))" the count is back at 0 after the second closing bracket, and the third takes
    // it to -1, so the link ends before that one.
    if (round < 0 || square < 0) return at;
  }
  return text.length;
}

export function extractLinksFromText(text: string): string[] {
  const links = new Set<string>();
  // The lookahead asks for a character after the slashes, so a bare scheme before a space or quote
  // is no link.
  const start = /https?:\/\/(?=[^\s<>"'\]])/gi;
  for (let match = start.exec(text); match; match = start.exec(text)) {
    let end = linkEnd(text, match.index);
    // Punctuation at the end belongs to the sentence around the link.
    while (/[.,;:!?]/.test(text.charAt(end - 1))) end -= 1;
    links.add(text.slice(match.index, end));
    // The search goes on at the link's end: an address inside the link isn't listed again, and one
    // right behind a closing bracket is still found.
    start.lastIndex = end;
  }
  return [...links];
}

/** For a server's pattern search, in which "%" and "_" stand for any text. */
export function escapeSearchWildcards(text: string): string {
  // The backslash is escaped in the same pass, so those added for "%" and "_" aren't doubled.
  return text.replace(/[\\%_]/g, "\\$&");
}

/** The same for a search in stored JSON. */
export function escapeJsonSearchWildcards(text: string): string {
  // The slice takes off the quotes that JSON puts around a string.
  return escapeSearchWildcards(JSON.stringify(text).slice(1, -1));
}

export function searchHitThreadTarget(
  hit: Pick<SearchHit, "botId" | "groupId">,
): { botId: string } | { groupId: string } {
  if (hit.groupId && !hit.botId) return { groupId: hit.groupId };
  if (hit.botId && !hit.groupId) return { botId: hit.botId };
  throw new Error("Search hit must target exactly one of a bot or group");
}

export function searchHitListKey(hit: SearchHit): string {
  const { kind, messageId, artifactId, routineId, url } = hit;
  const parts = [kind, hit.groupId ?? hit.botId, messageId, artifactId, routineId, url];
  // Absent parts keep their empty place, so a message and an artifact with the same id get
  // different keys.
  return parts.map((part) => part ?? "").join("\0");
}

export function dedupeSearchHits(hits: readonly SearchHit[]): SearchHit[] {
  const seen = new Set<string>();
  // The first hit with a key stays, and the order is kept.
  return hits.filter((hit) => {
    const key = searchHitListKey(hit);
    const isNew = !seen.has(key);
    seen.add(key);
    return isNew;
  });
}
