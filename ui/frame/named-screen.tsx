import { useIsFocused } from "expo-router";
import type { ReactNode } from "react";
import { useOpenScreen } from "#platform/open-screen.ts";

interface NamedScreenProps {
  title: string | undefined;
  children: ReactNode;
}

/** Around each screen. One that only frames others has no title. */
export function NamedScreen({ title, children }: NamedScreenProps) {
  useOpenScreen(title, useIsFocused());
  return children;
}
