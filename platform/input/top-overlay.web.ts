/**
 * The sheet, dialog or menu that lies on top of the page. The browser's own lie above all others; among
 * equals, the one that was opened last stands last in the page.
 */
export const topOverlay = (): Element | undefined =>
  ["dialog[open], :popover-open", "[aria-modal=true]"]
    .map((overlays) => [...document.querySelectorAll(overlays)].at(-1))
    .find(Boolean);
