import { useEffectEvent, useLayoutEffect, useRef } from "react";

/**
 * For a button that goes when it has been pressed, or when it has nothing more to do. Somebody who
 * uses keys may have the focus on it, which then has to go somewhere.
 */
export function useGoneWithFocus(handOn?: () => void) {
  const isFocused = useRef(false);
  const leave = useEffectEvent(() => {
    if (isFocused.current) handOn?.();
  });
  useLayoutEffect(() => () => leave(), []);
  return {
    onFocus: () => void (isFocused.current = true),
    onBlur: () => void (isFocused.current = false),
  };
}
