/** A screen reader says the label of what takes the focus. */
export function drawAttention(control: unknown, _text: string): void {
  if (control instanceof HTMLElement) control.focus({ preventScroll: true });
}
