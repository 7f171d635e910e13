import { useIsFocused } from "expo-router";
import { type ReactNode, useEffect } from "react";
import { useEscape } from "#platform/input/use-back-action.ts";
import { useOpenScreen } from "#platform/input/use-open-screen.ts";
import { ScreenErrorBoundary } from "../overlays/error-boundary.tsx";
import { dismissOverlays, ScreenOpenContext } from "../overlays/leaving.ts";
import { leaveScreen } from "./leave-screen.ts";

interface NamedScreenProps {
  /** One that only frames others has none. */
  title: string | undefined;
  /** It lies on top of another like a sheet. */
  isSheet?: boolean;
  children: ReactNode;
}

/** Around each screen. */
export function NamedScreen({ title, isSheet = false, children }: NamedScreenProps) {
  const isOpen = useIsFocused();
  useOpenScreen(title, isOpen);
  useEscape(isSheet && isOpen ? leaveScreen : undefined);
  useEffect(() => (isOpen ? dismissOverlays : undefined), [isOpen]);
  return (
    <ScreenOpenContext value={isOpen}>
      <ScreenErrorBoundary>{children}</ScreenErrorBoundary>
    </ScreenOpenContext>
  );
}
