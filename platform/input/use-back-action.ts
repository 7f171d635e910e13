import { useEffect } from "react";
import { BackHandler } from "react-native";

/** While a step is given, the system's back action takes that step and doesn't leave the screen. */
export function useBackAction(stepBack: (() => void) | undefined): void {
  useEffect(() => {
    if (!stepBack) return undefined;
    const listening = BackHandler.addEventListener("hardwareBackPress", () => {
      stepBack();
      return true;
    });
    return () => listening.remove();
  }, [stepBack]);
}

/** Leaves a screen that looks like a sheet with the Escape key. A phone has its back gesture. */
export const useEscape = (_leave: (() => void) | undefined): void => {};

/** While true, a form holds what the server has refused: its first Escape doesn't leave it. */
export const useRefusedText = (_isReturned: boolean): void => {};
