import { MAX_PLAIN_LINKS } from "../parse/budget.ts";
import { markdown } from "../parse/parser.ts";
import { sanitizeMarkdownUrl } from "./addresses.ts";

export type PlainTextLinkPart =
  | { type: "text"; value: string }
  /** The address as written, and as it is opened. */
  | { type: "link"; value: string; href: string };

/** Cuts plain text into its explicit addresses and what stands between them. */
export function plainTextLinkParts(text: string): PlainTextLinkPart[] {
  const parts: PlainTextLinkPart[] = [];
  let end = 0;
  for (const match of markdown.linkify.match(text)?.slice(0, MAX_PLAIN_LINKS) ?? []) {
    const href = sanitizeMarkdownUrl(match.url);
    if (!href) continue;
    if (match.index > end) parts.push({ type: "text", value: text.slice(end, match.index) });
    parts.push({ type: "link", value: text.slice(match.index, match.lastIndex), href });
    end = match.lastIndex;
  }
  if (end < text.length || end === 0) parts.push({ type: "text", value: text.slice(end) });
  return parts;
}
