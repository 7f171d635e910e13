/** The cells of a line between two pipes, as they are written. Null for any other line. */
export function tableCells(line: string): string[] | null {
  const row = line.trim();
  if (row.length < 3 || !row.startsWith("|") || !row.endsWith("|")) return null;
  const cells: string[] = [];
  let cell = "";
  let openTicks = "";
  for (const [piece] of row.slice(1, -1).matchAll(/\\[^]?|`+|\||[^\\`|]+/g)) {
    if (piece === "|" && openTicks === "") {
      cells.push(cell);
      cell = "";
      continue;
    }
    cell += piece;
    if (piece === openTicks) openTicks = "";
    else if (openTicks === "" && piece.startsWith("`")) openTicks = piece;
  }
  return [...cells, cell];
}

export const isDelimiterRow = (line: string): boolean =>
  tableCells(line)?.every((cell) => /^:?-+:?$/.test(cell.trim())) ?? false;
