import { textField } from "#platform/input/text-field.ts";

export const isTyping = (): boolean => isTextField(document.activeElement);

export function stopTyping(): void {
  const focused = document.activeElement;
  if (isTextField(focused)) focused.blur();
}

export function hideKeyboard(): void {
  if (!textField.hasKeyboard()) stopTyping();
}

/**
 * For the Escape key, since what was typed would go with the dialog or the screen: takes the focus
 * out of a form that holds text. False when there is nothing to lose.
 */
export function leaveFilledForm(): boolean {
  const form = document.activeElement?.closest("[aria-modal]") ?? document;
  const isFilled = [...form.querySelectorAll<HTMLInputElement>("input, textarea")].some(
    (field) => isTextField(field) && field.value !== "" && field.checkVisibility(),
  );
  if (!isTyping() || !isFilled) return false;
  stopTyping();
  return true;
}

export const isTextField = (element: EventTarget | null): element is HTMLElement =>
  element instanceof HTMLElement && element.matches(":read-write");
