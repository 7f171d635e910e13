export const focusOn = (id: string): void =>
  document.getElementById(id)?.focus({ preventScroll: true });
