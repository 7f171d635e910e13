import type { KeyboardEvent, MouseEvent, PointerEvent } from "react";
import type { MessageStop } from "./message-stop.ts";
import { tabStop } from "./row-keys.web.ts";

export type * from "./message-stop.ts";

export const messageStop = ({ id, isTabStop, openMenu, onHover }: MessageStop): object => ({
  role: "article",
  id,
  "aria-labelledby": id, // its own words, sender included
  ...tabStop(isTabStop),

  onPointerEnter({ pointerType }: PointerEvent) {
    if (pointerType === "mouse") onHover(true);
  },
  onPointerLeave: () => onHover(false),

  onPointerDown() {
    hadSelection = hasSelection();
  },
  /** Also comes from the menu key of a keyboard. */
  onContextMenu(event: MouseEvent<HTMLElement>) {
    // The browser's own menu is the better one for links, pictures, fields and selected text.
    const isForText = hadSelection && hasSelection();
    if (event.defaultPrevented || isForText || !opensMessageMenu(event)) return;
    event.preventDefault();
    openMenu({ nativeEvent: { pageX: event.clientX, pageY: event.clientY } });
  },

  onKeyDown(event: KeyboardEvent<HTMLElement>) {
    const { key, target, currentTarget } = event;
    if (target !== currentTarget) return;
    if (key === "Enter") {
      event.preventDefault();
      const { left, top, width, height } = currentTarget.getBoundingClientRect();
      openMenu({ nativeEvent: { pageX: left + width / 2, pageY: top + height / 2 } });
    }
    const step = key === "ArrowUp" ? -1 : 1;
    const isArrow = key === "ArrowUp" || key === "ArrowDown";
    const neighbour = isArrow ? neighbourOf(currentTarget, step) : undefined;
    if (!neighbour) return;
    event.preventDefault();
    neighbour.focus();
  },
});

/** React also hands a message the events of a sheet that one of its cards has opened. */
const opensMessageMenu = ({ target, currentTarget }: MouseEvent<HTMLElement>) =>
  target instanceof Element &&
  currentTarget.contains(target) &&
  target.closest("a[href], img, input, textarea") === null;

/** Before the press: on some systems the right mouse button itself selects a word. */
let hadSelection = false;

const hasSelection = () => getSelection()?.isCollapsed === false;

function neighbourOf(message: HTMLElement, step: 1 | -1): HTMLElement | undefined {
  const list = message.closest("[role=log]") ?? document;
  const messages = [...list.querySelectorAll<HTMLElement>("article[aria-labelledby]")];
  return messages[messages.indexOf(message) + step];
}

/**
 * A button that answers a question goes with its answer. Its message then takes the focus, which the
 * browser would drop to the top of the page.
 */
function keepFocusInMessage({ target }: Event) {
  answerWatch?.disconnect();
  if (!(target instanceof HTMLElement)) return;
  const message = target.parentElement?.closest<HTMLElement>("article[aria-labelledby]");
  if (!message) return;
  answerWatch = new MutationObserver(() => {
    if (target.isConnected && !target.matches(":disabled")) return;
    answerWatch?.disconnect();
    const focused = document.activeElement;
    if (focused === target || focused === document.body) message.focus({ preventScroll: true });
  });
  answerWatch.observe(message, { childList: true, subtree: true, attributeFilter: ["disabled"] });
}

let answerWatch: MutationObserver | undefined;

globalThis.document?.addEventListener("focusin", keepFocusInMessage);
