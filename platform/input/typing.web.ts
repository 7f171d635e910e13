export const isTyping = (): boolean => isTextField(document.activeElement);

export function stopTyping(): void {
  const focused = document.activeElement;
  if (isTextField(focused)) focused.blur();
}

const isTextField = (element: Element | null): element is HTMLElement =>
  element instanceof HTMLElement && element.matches(":read-write");
