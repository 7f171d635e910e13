import { codeBlocks } from "#features/messages/markdown/parse/parser.ts";
import { plainTextFromMarkdown } from "#shared/text/plain-text.ts";
import { isDelimiterRow, tableCells } from "./table-cells.ts";

const MAX_INLINE_LENGTH = 100_000;

const listItem = /^(\s*)(?:[-*+]|(\d+[.)]))\s+([^]*)$/;

interface Line {
  text: string;
  /** Code is never dropped or trimmed, not even its empty lines. */
  isCode: boolean;
}

const code = (text: string): Line => ({ text, isCode: true });
const prose = (text: string): Line => ({ text, isCode: false });

/** What lies before the first line counts as one too. */
const isGap = (line = prose("")) => !line.isCode && line.text === "";

const inline = (text: string) =>
  text.length > MAX_INLINE_LENGTH
    ? text
    : plainTextFromMarkdown(text, { maxSource: MAX_INLINE_LENGTH });

/** Plain text that keeps the lines of the markdown: its paragraphs, items, table rows and code. */
export function selectableTextFromMarkdown(markdown: string): string {
  const lines = plainLines(markdown.replaceAll("\r\n", "\n").split("\n"));
  const kept = lines.filter((line, index) => !isGap(line) || !isGap(lines[index - 1]));
  if (isGap(kept.at(-1))) kept.pop();
  return kept.map(({ text }) => text).join("\n");
}

function plainLines(source: readonly string[]): Line[] {
  const stretches: Line[][] = [];
  let end = 0;
  // With a newline at its end, the parser counts an empty last line, too.
  for (const { map, content } of codeBlocks(`${source.join("\n")}\n`)) {
    stretches.push(proseLines(source.slice(end, map?.[0])));
    stretches.push(content.split("\n").slice(0, -1).map(code));
    end = map?.[1] ?? end;
  }
  return [...stretches, proseLines(source.slice(end))].flat();
}

function proseLines(source: readonly string[]): Line[] {
  const lines: Line[] = [];
  let inTable = false;
  let delimiterIndex = -1;
  for (const [index, line] of source.entries()) {
    if (index === delimiterIndex) continue;
    const isBlank = line.trim() === "";
    if (isBlank || isThematicBreak(line)) {
      lines.push(prose(""));
      inTable &&= !isBlank;
      continue;
    }
    const cells = tableCells(line);
    if (!cells) inTable = false;
    else if (!inTable && isDelimiterRow(source[index + 1] ?? "")) {
      [inTable, delimiterIndex] = [true, index + 1];
    }
    lines.push(prose(cells?.map((cell) => inline(cell.trim())).join(" | ") ?? textLine(line)));
  }
  return lines;
}

const isThematicBreak = (line: string) =>
  /^ {0,3}[-*_]/.test(line) && /^(-{3,}|\*{3,}|_{3,})$/.test(line.replace(/[ \t]/g, ""));

function textLine(line: string): string {
  const [, indent, number = "•", content] = listItem.exec(line) ?? [];
  return content === undefined ? inline(line) : `${indent}${number} ${inline(content)}`;
}
