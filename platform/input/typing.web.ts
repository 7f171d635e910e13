import { textField } from "#platform/input/text-field.ts";

export const isTyping = (): boolean => isTextField(document.activeElement);

export function stopTyping(): void {
  const focused = document.activeElement;
  if (isTextField(focused)) focused.blur();
}

export function hideKeyboard(): void {
  if (!textField.hasKeyboard()) stopTyping();
}

export const isTextField = (element: EventTarget | null): element is HTMLElement =>
  element instanceof HTMLElement && element.matches(":read-write");
