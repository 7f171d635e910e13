/**
 * Closes what the last line has only begun, so that stars and half an address don't flash up while a
 * reply is being written.
 */
export function closeOpenMarks(text: string): string {
  const lineStart = text.lastIndexOf("\n") + 1;
  const above = text.slice(0, lineStart);
  const line = text.slice(lineStart);
  const fence = openFence(above);
  // In code every character stands for itself, but for the beginning of the closing fence.
  if (fence !== "") return line.trim() !== "" && fence.startsWith(line.trim()) ? above : text;
  if (fenceLine.test(line)) return text;
  // The beginning of a list's next item or of a table would make the line above a heading.
  if (/^[ \t>]*(?:-+|=+)[ \t]*$/.test(line)) return above;
  const linkless = line.replace(/!?\[([^[\]]+)\]\([^)[]*$/, "$1");
  return above + ["`", "**", "~~"].reduce(closeMark, linkless);
}

/** Also inside a list or a quote. */
const fenceLine = /^[ \t>]*(?:(?:[-*+]|\d+[.)]) +)?(`{3,}(?=[^`]*$)|~{3,})(.*)/;

/** The fence whose code the text ends in, or nothing. */
function openFence(text: string): string {
  let open = "";
  for (const line of text.split("\n")) {
    const [, fence = "", rest = ""] = fenceLine.exec(line) ?? [];
    if (open === "") open = fence;
    else if (fence.startsWith(open) && rest.trim() === "") open = "";
  }
  return open;
}

function closeMark(line: string, mark: string): string {
  const isCode = mark === "`";
  const pieces = (isCode ? line : line.replace(/`[^`]*`/g, "code")).split(mark);
  if (pieces.length % 2 === 1) return line;
  const [before = "", after = ""] = pieces.slice(-2);
  // Stars in "2**8" and "a ** b" are arithmetic.
  if (!isCode && (/[\w)\]]/.test(before.slice(-1)) || /^\s+\S/.test(after))) return line;
  if (after.trim() === "") return line.slice(0, line.lastIndexOf(mark));
  const written = line.trimEnd();
  const isHalfClosed =
    !isCode &&
    written.endsWith(mark.charAt(0)) &&
    !after.trimEnd().slice(0, -1).includes(mark.charAt(0));
  return written + (isHalfClosed ? mark.charAt(0) : mark);
}
