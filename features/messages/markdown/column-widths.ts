import { typeScale } from "#ui/theme/tokens.ts";
import { cellPlainText, type MarkdownNode } from "./parse/nodes.ts";

const MIN_WIDTH = 64;
const MAX_WIDTH = 220;
const CELL_INSETS = 16;

/** The table's rows, whether they stand in its head, in its body or in neither. */
export const tableRows = (table: MarkdownNode): MarkdownNode[] =>
  table.children.flatMap((child) => (child.type === "tr" ? [child] : child.children));

/** Text can't be measured before it is laid out, so the widths come from an estimate of it. */
export function contentColumnWidths(table: MarkdownNode): number[] {
  const widths: number[] = [];
  for (const row of tableRows(table)) {
    for (const [column, cell] of row.children.entries()) {
      const text = cellPlainText(cell).trim();
      const width = Math.ceil(estimateTextWidth(text, cell.type === "th") + CELL_INSETS);
      widths[column] = Math.max(widths[column] ?? MIN_WIDTH, Math.min(width, MAX_WIDTH));
    }
  }
  return widths;
}

export function estimateTextWidth(text: string, isHeader: boolean): number {
  let em = 0;
  for (const glyph of text) em += glyphEm(glyph);
  return em * typeScale.caption.fontSize * (isHeader ? 1.08 : 1) * 1.15;
}

function glyphEm(glyph: string): number {
  if (/[ \n\t]/.test(glyph)) return 0.33;
  if (/[ilj.,'|:;!]/.test(glyph)) return 0.35;
  if (/[mwMW@#%&]/.test(glyph)) return 0.95;
  if (/[A-Z]/.test(glyph)) return 0.72;
  return /\d/.test(glyph) ? 0.62 : 0.6;
}

/** Columns that leave room share it evenly; the last one takes what doesn't divide. */
export function filledWidths(widths: number[], viewport: number): number[] {
  const spare = viewport - sum(widths);
  if (widths.length === 0 || spare <= 0) return widths;
  const share = Math.floor(spare / widths.length);
  const left = spare - share * widths.length;
  return widths.map((width, column) => width + share + (column === widths.length - 1 ? left : 0));
}

export const sum = (widths: number[]): number => widths.reduce((total, width) => total + width, 0);

/** Which columns show more than a sliver. Before the first layout that is the first one. */
export function visibleColumns(widths: number[], viewport: number, scrollX: number): boolean[] {
  let right = 0;
  return widths.map((width) => {
    const left = right;
    right += width;
    if (viewport === 0) return left === 0;
    return Math.min(right, scrollX + viewport) - Math.max(left, scrollX) > 8;
  });
}
