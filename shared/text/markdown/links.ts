import type { KeptTexts } from "./kept-texts.ts";

/** Where each opening bracket is closed. */
function bracketPairs(text: string, open: string, close: string): Map<number, number> {
  const pairs = new Map<number, number>();
  const waiting: number[] = [];
  for (let at = 0; at < text.length; at += 1) {
    if (text[at] === open) waiting.push(at);
    if (text[at] !== close) continue;
    const opened = waiting.pop();
    if (opened !== undefined) pairs.set(opened, at);
  }
  return pairs;
}

/** Leaves of links and images the text between the square brackets. */
export function unwrapLinks(text: string): string {
  const texts = bracketPairs(text, "[", "]");
  const addresses = bracketPairs(text, "(", ")");
  let written = "";
  let from = 0;
  for (let at = text.indexOf("["); at !== -1; at = text.indexOf("[", Math.max(at + 1, from))) {
    const textEnd = texts.get(at);
    const end = textEnd === undefined ? undefined : addresses.get(textEnd + 1);
    if (end === undefined) continue;
    const isImage = at > from && text[at - 1] === "!";
    written += text.slice(from, isImage ? at - 1 : at) + text.slice(at + 1, textEnd);
    from = end + 1;
  }
  return written + text.slice(from);
}

function isAddress(text: string): boolean {
  if (/^[A-Za-z][A-Za-z0-9+.-]{1,31}:/.test(text)) return true;
  const at = text.indexOf("@", 1);
  return at !== -1 && text.lastIndexOf(".", text.length - 2) > at + 1;
}

/** Addresses in angle brackets lose these, before tags are looked for. */
export function protectAutolinks(text: string, kept: KeptTexts): string {
  return text.replace(/<([^<>\s]+)>/g, (whole, address: string) =>
    isAddress(address) ? kept.keep(address) : whole,
  );
}
