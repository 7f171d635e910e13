import { withLineFeeds } from "./items.ts";

export interface Section {
  heading: string;
  lines: string[];
}

const topHeading = /^#\s+(name|instructions|memory|skills)\s*$/i;

/** Each line, and whether it belongs to a block of code. */
function withFences(lines: readonly string[]): { line: string; fenced: boolean }[] {
  let open: string | undefined;
  return lines.map((line) => {
    const fence = /^\s{0,3}(`{3,}|~{3,})/.exec(line)?.[1];
    const fenced = open !== undefined || fence !== undefined;
    if (open === undefined) open = fence;
    else if (fence?.startsWith(open)) open = undefined;
    return { line, fenced };
  });
}

/** From the first heading on, without the fence and the chat that may stand around the document. */
function documentLines(text: string): string[] {
  const lines = withLineFeeds(text).split("\n");
  const start = lines.findIndex((line) => topHeading.test(line));
  if (start === -1) return [];
  const before = lines.slice(0, start).findLast((line) => line.trim() !== "") ?? "";
  const wrapper = /^(`{3,}|~{3,})\s*[\w-]*$/.exec(before.trim())?.[1];
  const document = lines.slice(start);
  if (wrapper === undefined) return document;
  const end = document
    .map((line) => line.trim())
    .findLastIndex((line) => /^(?:`+|~+)$/.test(line) && line.startsWith(wrapper));
  return end === -1 ? document : document.slice(0, end);
}

/** By their names in lower case. A heading that comes again continues its section. */
export function documentSections(text: string): Map<string, Section> {
  const sections = new Map<string, Section>();
  let current: Section | undefined;
  for (const { line, fenced } of withFences(documentLines(text))) {
    const heading = fenced ? undefined : topHeading.exec(line)?.[1];
    if (heading === undefined) {
      current?.lines.push(line);
    } else {
      current = sections.get(heading.toLowerCase()) ?? { heading, lines: [] };
      sections.set(heading.toLowerCase(), current);
    }
  }
  return sections;
}

function secondLevelHeading(line: string): string | undefined {
  // The lookbehind keeps the search for closing marks linear on a line with much white space.
  return /^##\s+(.+)$/s.exec(line.trimEnd())?.[1]?.replace(/(?<!\s)\s+#+$/, "");
}

/** The first one has no heading: it holds what stands before the first "## ". */
export function subsections(lines: readonly string[]): [Section, ...Section[]] {
  const all: [Section, ...Section[]] = [{ heading: "", lines: [] }];
  for (const { line, fenced } of withFences(lines)) {
    const heading = fenced ? undefined : secondLevelHeading(line);
    if (heading === undefined) all.at(-1)?.lines.push(line);
    else all.push({ heading, lines: [] });
  }
  return all;
}

/** Trimmed, and with one line end unless it is empty. */
export function sectionText(lines: readonly string[] = []): string {
  const text = lines.join("\n").trim();
  return text && `${text}\n`;
}
