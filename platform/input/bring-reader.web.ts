import { isTyping } from "#platform/input/typing.ts";

export function bringReader(view: unknown): void {
  // Whoever has begun to write meanwhile goes on.
  if (view instanceof HTMLElement && !isTyping()) view.focus({ preventScroll: true });
}
