const lineBreak = /^<br[\s/>]/i;
const imageTag = /^<img(?=[\s/>])((?:[^"'<>]|"[^"]*"|'[^']*')*)>/i;
/** Or a stray quoted text, which is passed over whole: what looks like an attribute there is none. */
const attribute =
  /\s([^\s"'<>/=]+)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'=<>`]+)))?|"[^"]*"|'[^']*'/g;
const reference = /&(?:(amp|apos|gt|lt|nbsp|quot)|#(\d+)|#x([0-9a-f]+));/gi;
const named: Record<string, string> = {
  amp: "&",
  apos: "'",
  gt: ">",
  lt: "<",
  nbsp: "\u00A0",
  quot: '"',
};

function decodeReferences(text: string): string {
  return text.replace(reference, (source, name?: string, decimal?: string, hex?: string) => {
    if (name !== undefined) return named[name.toLowerCase()] ?? source;
    const code = hex === undefined ? Number(decimal) : Number.parseInt(hex, 16);
    return code >= 1 && code <= 0x10ffff ? String.fromCodePoint(code) : source;
  });
}

/** What stands in a table cell for a raw HTML tag: a space for a line break, an image's alt. */
export function droppedTableHtmlText(html: string): string | null {
  if (lineBreak.test(html)) return " ";
  const attributes = imageTag.exec(html)?.[1] ?? "";
  for (const [, name = "", double, single, bare] of attributes.matchAll(attribute)) {
    if (name.toLowerCase() === "alt") return decodeReferences(double ?? single ?? bare ?? "");
  }
  return null;
}
