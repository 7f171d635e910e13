/** The sheet, dialog or menu that lies on top of the page. The one that was opened last stands last in it. */
export const topOverlay = (): Element | undefined =>
  [...document.querySelectorAll("[aria-modal=true], dialog[open], :popover-open")].at(-1);
