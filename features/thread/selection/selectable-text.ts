import { plainTextFromMarkdown } from "#shared/text/plain-text.ts";
import { isDelimiterRow, tableCells } from "./table-cells.ts";

const MAX_INLINE_LENGTH = 100_000;

const indented = /^( {4}|\t)/;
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
  const lines: Line[] = [];
  /** The run of backticks or tildes that opened it. */
  let fence: string | undefined;
  let wasCode = false;
  let wasBlank = true;
  let inList = false;
  let inTable = false;
  let delimiterIndex = -1;

  for (const [index, line] of source.entries()) {
    const next = source[index + 1] ?? "";
    if (fence) {
      if (closesFence(line, fence)) fence = undefined;
      else lines.push(code(line));
      continue;
    }
    fence = openingFence(line);
    if (fence) {
      [wasCode, wasBlank, inTable] = [true, false, false];
    } else if (line.trim() === "") {
      lines.push({ text: "", isCode: wasCode && indented.test(next) });
      [wasBlank, inTable] = [true, false];
    } else if (indented.test(line) && !inList && (wasBlank || wasCode)) {
      lines.push(code(line.replace(indented, "")));
      [wasCode, wasBlank, inTable] = [true, false, false];
    } else {
      wasCode = false;
      inList = listItem.test(line) || (inList && /^\s/.test(line));
      if (index === delimiterIndex) continue;
      wasBlank = isThematicBreak(line);
      if (wasBlank) {
        lines.push(prose(""));
        continue;
      }
      const cells = tableCells(line);
      if (!cells) inTable = false;
      else if (!inTable && isDelimiterRow(next)) [inTable, delimiterIndex] = [true, index + 1];
      lines.push(prose(cells?.map((cell) => inline(cell.trim())).join(" | ") ?? textLine(line)));
    }
  }
  return lines;
}

function openingFence(line: string): string | undefined {
  const [, run, rest = ""] = /^ {0,3}(`{3,}|~{3,})([^]*)$/.exec(line) ?? [];
  return run?.startsWith("`") && rest.includes("`") ? undefined : run;
}

const closesFence = (line: string, fence: string) =>
  /^ {0,3}(`+|~+)[ \t]*$/.exec(line)?.[1]?.startsWith(fence) ?? false;

const isThematicBreak = (line: string) =>
  /^ {0,3}[-*_]/.test(line) && /^(-{3,}|\*{3,}|_{3,})$/.test(line.replace(/[ \t]/g, ""));

function textLine(line: string): string {
  const [, indent, number = "•", content] = listItem.exec(line) ?? [];
  return content === undefined ? inline(line) : `${indent}${number} ${inline(content)}`;
}
