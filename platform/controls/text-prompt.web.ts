import type { TextPrompt } from "./text-prompt.ts";

export type * from "./text-prompt.ts";

/** A browser labels the buttons itself. */
export function promptText({ title, defaultValue, onSubmit }: TextPrompt): void {
  const text = window.prompt(title, defaultValue);
  if (text !== null) onSubmit(text);
}
