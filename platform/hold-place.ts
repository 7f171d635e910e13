const topOf = (element: Element) => element.getBoundingClientRect().top;

/**
 * Keeps what is being read in its place while rows above it come, go or grow. Most browsers do so
 * themselves; this is for the others. The first child of the content is no row: it may go.
 */
export function holdPlace(box: HTMLElement, content: HTMLElement) {
  let held: { row: Element; top: number } | undefined;
  const hasOwn = typeof CSS !== "undefined" && CSS.supports("overflow-anchor", "auto");

  return {
    /** Call it whenever the view has moved. */
    note() {
      if (hasOwn) return;
      const edge = topOf(box);
      const isInView = (row: Element) => row.getBoundingClientRect().bottom > edge;
      const row = Array.from(content.children).slice(1).find(isInView);
      held = row && { row, top: topOf(row) - edge };
    },
    /** Call it after every layout. */
    restore() {
      if (!held?.row.isConnected) return;
      const moved = topOf(held.row) - topOf(box) - held.top;
      if (moved !== 0) box.scrollTop += moved;
    },
  };
}
