/**
 * Closes what the last line has only begun, so that stars and half an address don't flash up while a
 * reply is being written.
 */
export function closeOpenMarks(text: string): string {
  const fences = text.match(/^[ \t]*(?:```|~~~)/gm) ?? [];
  if (fences.length % 2 === 1) return text; // In code every character stands for itself.
  const lineStart = text.lastIndexOf("\n") + 1;
  const line = text.slice(lineStart).replace(/!?\[([^\]]+)\]\([^)]*$/, "$1");
  return text.slice(0, lineStart) + ["`", "**", "~~"].reduce(closeMark, line);
}

function closeMark(line: string, mark: string): string {
  const prose = mark === "`" ? line : line.replace(/`[^`]*`/g, "code");
  const pieces = prose.split(mark);
  if (pieces.length % 2 === 1) return line;
  const isEmpty = pieces.at(-1)?.trim() === "";
  return isEmpty ? line.slice(0, line.lastIndexOf(mark)) : line.trimEnd() + mark;
}
