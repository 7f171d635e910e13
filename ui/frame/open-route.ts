import { useNavigationContainerRef } from "expo-router";
import { useCallback } from "react";

interface OpenRoute {
  /** Another one for each screen that is opened. */
  key: string;
  params?: Record<string, unknown>;
}

/** The result reads which screen is open. Nothing is drawn anew when another one opens. */
export function useOpenRoute(): () => OpenRoute | undefined {
  const navigation = useNavigationContainerRef();
  return useCallback(() => navigation.getCurrentRoute(), [navigation]);
}
