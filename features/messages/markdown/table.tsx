/*
 * Draws a markdown table whose columns have fixed widths and which scrolls sideways when they
 * don't fit. The scroll view reports its width, from which the column widths follow; those and the
 * scroll offset decide which columns are in view. Cells out of view are held to one line, and each
 * cell's content is drawn by Prose.
 */
import { memo, useContext, useMemo, useState } from "react";
import { type NativeScrollEvent, type NativeSyntheticEvent, View } from "react-native";
import { typeScale } from "#ui/theme/tokens.ts";
import {
  contentColumnWidths,
  filledWidths,
  sum,
  tableRows,
  visibleColumns,
} from "./column-widths.ts";
import { MarkdownRenderContext } from "./contexts.ts";
import { isRightToLeft } from "./direction.ts";
import { cellPlainText, type MarkdownNode } from "./parse/nodes.ts";
import { Prose } from "./prose.tsx";
import { SidewaysScrollView } from "./sideways-scroll.tsx";
import { markdownStyles } from "./styles.ts";

/** One line of text with the cell's insets. */
const COLLAPSED_HEIGHT = typeScale.caption.lineHeight + 10;

export function Table({ node }: { node: MarkdownNode }) {
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  // Zero until the scroll view has been laid out, so the first drawing works with a viewport of no
  // width.
  const [viewport, setViewport] = useState(0);
  // Not the current offset, but the one at which the visible columns last changed.
  const [scrollX, setScrollX] = useState(0);
  // Measuring the content is kept from running on each scroll; a new node object or another
  // viewport width starts it again.
  const widths = useMemo(() => filledWidths(contentColumnWidths(node), viewport), [node, viewport]);
  const visible = visibleColumns(widths, viewport, scrollX);
  // The text of all cells together decides, so every row runs the same way.
  const direction = isRightToLeft(cellPlainText(node)) ? "rtl" : "ltr";

  /** Redraws nothing as long as no column comes into view or leaves it. */
  function scroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    const { x } = nativeEvent.contentOffset;
    const next = visibleColumns(widths, viewport, x);
    // If the third column first shows at 120, offsets 1 to 119 leave the state alone and 120 is
    // stored, which opens that column's cells.
    if (next.some((isVisible, column) => isVisible !== visible[column])) setScrollX(x);
  }

  const rows = tableRows(node);
  return (
    <SidewaysScrollView
      direction={direction}
      contentWidth={sum(widths)}
      onViewportWidth={setViewport}
      onScroll={scroll}
      style={styles.table}
    >
      <View role="table">
        {rows.map((row, index) => (
          <View
            key={index}
            role="row"
            style={[styles.row, index === rows.length - 1 && styles.lastRow]}
          >
            {row.children.map((cell, column) => (
              <TableCell
                key={column}
                node={cell}
                width={widths[column] ?? 0}
                // From right to left, each platform counts the offset its own way.
                isCollapsed={direction === "ltr" && !visible[column]}
              />
            ))}
          </View>
        ))}
      </View>
    </SidewaysScrollView>
  );
}

interface TableCellProps {
  node: MarkdownNode;
  width: number;
  /** Out of view, so that a long text there doesn't make the row high. */
  isCollapsed: boolean;
}

/**
 * Memo spares the cells whose node, width and collapsed state are unchanged when a column comes
 * into view. It depends on the nodes keeping their identity between renders.
 */
const TableCell = memo(function TableCell({ node, width, isCollapsed }: TableCellProps) {
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  const isHeader = node.type === "th";
  return (
    <View
      role={isHeader ? "columnheader" : "cell"}
      style={[
        styles.cell,
        { width },
        isCollapsed && { height: COLLAPSED_HEIGHT, overflow: "hidden" },
      ]}
    >
      <Prose
        nodes={node.children}
        style={[isHeader ? styles.th : styles.td, node.align && { textAlign: node.align }]}
      />
    </View>
  );
});
