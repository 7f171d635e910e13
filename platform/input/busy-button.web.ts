/** Lost the focus when it was disabled for the time of its work. */
let busyButton: HTMLButtonElement | undefined;

/** Gives the focus back once the button can be pressed again, unless it has gone elsewhere. */
export function awaitBusyButton({ target }: FocusEvent) {
  if (!(target instanceof HTMLButtonElement) || !target.disabled) return;
  busyButton = target;
  const watch = new MutationObserver(() => {
    if (target.disabled) return;
    watch.disconnect();
    if (busyButton !== target) return;
    busyButton = undefined;
    if (document.activeElement === document.body) target.focus({ preventScroll: true });
  });
  watch.observe(target, { attributeFilter: ["disabled"] });
}

export const focusedElement = () =>
  document.activeElement === document.body ? busyButton : document.activeElement;
