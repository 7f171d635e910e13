import type { AccessibilityState } from "react-native";

/**
 * The browser reads "aria-" properties alone, where `accessibilityState` means nothing. Which of
 * them says "chosen" there depends on the role.
 */
export function ariaState(
  role: string,
  { selected, checked, disabled, expanded, busy }: AccessibilityState = {},
): object {
  return {
    "aria-disabled": disabled,
    "aria-expanded": expanded,
    "aria-busy": busy,
    [chosenBy(role)]: checked ?? selected,
  };
}

function chosenBy(role: string) {
  if (role === "tab" || role === "option") return "aria-selected";
  return role === "button" ? "aria-pressed" : "aria-checked";
}
