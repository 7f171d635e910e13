export type * from "./copied-as.ts";

export const copiedAs = (text: string): object => ({ dataSet: { copiedAs: text } });

const marked = "[data-copied-as]";

/**
 * A browser copies what is selected, with its looks. So for that moment the same is selected out of
 * sight, with the other texts in it.
 */
function copyOtherTexts({ target }: Event) {
  if (target instanceof Element && target.matches("input, textarea")) return; // selects for itself
  const selection = getSelection();
  if (selection?.rangeCount !== 1) return;
  const range = selection.getRangeAt(0).cloneRange();
  const inside = elementOf(range.commonAncestorContainer)?.closest(marked);
  if (inside && String(range) === inside.textContent) range.selectNode(inside);
  const around = elementOf(range.commonAncestorContainer);
  const content = range.cloneContents();
  const elements = content.querySelectorAll<HTMLElement>(marked);
  if (elements.length === 0 || !around) return;
  for (const element of elements) {
    const text = element.dataset["copiedAs"];
    if (!text) element.remove();
    else if (element.textContent !== "") element.textContent = text; // else it is only touched
  }

  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection;
  const copy = outOfSight(around, content);
  selection.selectAllChildren(copy);
  setTimeout(() => {
    copy.parentElement?.remove();
    if (anchorNode && focusNode) {
      selection.setBaseAndExtent(anchorNode, anchorOffset, focusNode, focusOffset);
    }
  });
}

const elementOf = (node: Node) => (node instanceof Element ? node : node.parentElement);

/** Browsers leave out what has no room. */
function outOfSight(around: Element, content: DocumentFragment): Node {
  const { width, height } = around.getBoundingClientRect();
  const frame = document.createElement("div");
  frame.id = "copied";
  frame.ariaHidden = "true";
  const sheet = document.createElement("style");
  sheet.textContent = `
    #copied { position: fixed; top: 0; right: 100vw }
    #copied > * { width: ${width}px; height: ${height}px }`;
  const copy = around.cloneNode();
  copy.appendChild(content);
  frame.append(sheet, copy);
  document.body.append(frame);
  return copy;
}

globalThis.document?.addEventListener("copy", copyOtherTexts);
