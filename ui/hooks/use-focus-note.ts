import { useFocusEffect } from "expo-router";
import { useCallback, useRef } from "react";

/**
 * Call the result when work begins. The function that it returns tells later whether the screen
 * has had the focus ever since.
 */
export function useFocusNote(): () => () => boolean {
  const focus = useRef<object>(undefined);
  useFocusEffect(
    useCallback(() => {
      focus.current = {};
      return () => {
        focus.current = undefined;
      };
    }, []),
  );
  return () => {
    const noted = focus.current;
    return () => noted !== undefined && focus.current === noted;
  };
}
