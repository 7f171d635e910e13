/** How the lines below "key: |" or "key: >" are read. */
export interface BlockHeader {
  style: "literal" | "folded";
  chomping: "keep" | "strip" | "clip";
  indentation?: number | undefined;
}

/**
 * Accepts the indentation digits and the chomping sign in either order, so "|2-" and "|-2" mean
 * the same. Anything else after the marker gives undefined, which tells the caller that this is no
 * block.
 */
export function parseBlockHeader(value: string): BlockHeader | undefined {
  if (!/^[|>](?:(?:[1-9]\d*)?[+-]?|[+-][1-9]\d*)$/.test(value)) return undefined;
  const digits = /\d+/.exec(value)?.[0];
  return {
    style: value.startsWith("|") ? "literal" : "folded",
    chomping: value.includes("+") ? "keep" : value.includes("-") ? "strip" : "clip",
    indentation: digits ? Number(digits) : undefined,
  };
}

/** The lookbehind keeps the search linear on a text with many empty lines. */
export function withoutTrailingLineFeeds(text: string): string {
  return text.replace(/(?<!\n)\n+$/, "");
}

/**
 * Gives -1 for an empty line or one of spaces alone, so callers sort out blank lines first.
 */
const leadingSpaces = (line: string) => line.search(/[^ ]/);

/** Lines that are indented with tabs alone have no say, and lose their tabs later. */
function smallestIndentation(lines: readonly string[]): number {
  // Infinity remains when no line starts with a space; decodeYamlBlockScalar then trims the start
  // of each line.
  return lines
    .filter((line) => line.trim() !== "" && line.startsWith(" "))
    .reduce((smallest, line) => Math.min(smallest, leadingSpaces(line)), Infinity);
}

const flows = (line = "") => line !== "" && !line.startsWith(" ");

function fold(lines: readonly string[]): string {
  return lines
    .map((line, index) => {
      if (index === 0) return line;
      // "one", "two" become "one two", while "two", "", "three" keep both breaks. An indented line
      // also keeps the breaks around it.
      return (flows(lines[index - 1]) && flows(line) ? " " : "\n") + line;
    })
    .join("");
}

export function decodeYamlBlockScalar(block: readonly string[], header: BlockHeader): string {
  const indentation = header.indentation ?? smallestIndentation(block);
  const lines = block.map((line) => {
    if (line.trim() === "") return "";
    return leadingSpaces(line) < indentation ? line.trimStart() : line.slice(indentation);
  });
  // With no text at all, findLastIndex gives -1 and every line counts as empty.
  const emptyAtEnd = lines.length - 1 - lines.findLastIndex((line) => line !== "");
  const text = withoutTrailingLineFeeds(header.style === "folded" ? fold(lines) : lines.join("\n"));
  // "one" followed by two empty lines ends in three line feeds.
  if (header.chomping === "keep") return text + "\n".repeat(1 + emptyAtEnd);
  return header.chomping === "strip" || text === "" ? text : `${text}\n`;
}
