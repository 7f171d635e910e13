function stripLineMarker(line: string): string {
  return line
    .replace(/^\s{0,3}#{1,6}\s+/, "")
    .replace(/^\s*>\s?/, "")
    .replace(/^\s*[-*+]\s+/, "")
    .replace(/^\s*\d+[.)]\s+/, "")
    .replace(/^\s*[-*_]{3,}\s*$/, "");
}

function isTableSeparator(line: string): boolean {
  const pieces = line.trim().replace(/^\|/, "").replace(/\|$/, "").split("|");
  return pieces.every((piece) => /^:?-+:?$/.test(piece.trim()));
}

function isFullRow(line: string): boolean {
  return /^\|[^]+\|$/.test(line.trim());
}

function tableCells(line: string): string {
  const cells = line.split("|").map((cell) => cell.trim());
  return cells.filter((cell) => cell !== "").join(", ");
}

const outside = { inTable: false, rowSeen: false, lastFlattened: false };

/** Takes the markers off the start of each line, and makes lists of words out of table rows. */
export function flattenTableRows(text: string): string {
  const kept: string[] = [];
  let state = outside;
  for (const line of text.split("\n")) {
    const words = stripLineMarker(line);
    const isFull = isFullRow(words);
    if (words !== line || !line.includes("|")) {
      state = outside;
      if (words === line || !isTableSeparator(words)) kept.push(isFull ? tableCells(words) : words);
    } else if (state.inTable) {
      kept.push(tableCells(line));
    } else if (!isTableSeparator(line)) {
      kept.push(isFull ? tableCells(line) : line);
      state = { inTable: false, rowSeen: true, lastFlattened: isFull };
    } else if (state.rowSeen) {
      // Only now it shows that the line above was the head of a table.
      if (!state.lastFlattened) kept.push(tableCells(kept.pop() ?? ""));
      state = { inTable: true, rowSeen: true, lastFlattened: true };
    }
  }
  return kept.join("\n");
}
