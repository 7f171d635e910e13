import type { GestureResponderEvent } from "react-native";
import type * as phone from "./press-guard.ts";
import { arrival, notePress } from "./rest.ts";
import { isTextField } from "./typing.web.ts";

export * from "./rest.ts";

/** By keys or by a screen reader, which press what has the focus and not what has come to a place. */
const isAimed = (press: GestureResponderEvent) =>
  press.nativeEvent instanceof MouseEvent && press.nativeEvent.detail === 0;

/** What is disabled loses the focus, which has to be there still when somebody comes back to the window. */
export const pressState: typeof phone.pressState = (disabled, isResting, onPress) => ({
  disabled,
  onPress(press: GestureResponderEvent) {
    if (!isResting || (isAimed(press) && !arrival.read())) onPress?.(press);
  },
  ref(button: unknown) {
    if (!(button instanceof HTMLElement) || disabled) return;
    if (isResting) button.setAttribute("aria-disabled", "true");
    else button.removeAttribute("aria-disabled");
  },
});

if (typeof document !== "undefined") {
  addEventListener("focus", () => arrival.start());
  addEventListener("pointerdown", notePress, { capture: true });
  addEventListener(
    "keydown",
    ({ key, target }) => {
      if ((key === "Enter" || key === " ") && !isTextField(target)) notePress();
    },
    { capture: true },
  );
}
