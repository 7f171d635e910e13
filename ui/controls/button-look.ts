import type { AccessibilityState } from "react-native";
import { type DesignTokens, fontWeight } from "../theme/tokens.ts";

export type ActionProminence = "primary" | "secondary" | "destructive" | "quiet" | "plain";

export interface ActionLook {
  prominence: ActionProminence;
  /** "text" is a bare link, "rectangular" an outlined tile. */
  variant?: "text" | "rectangular";
  size?: "default" | "compact";
}

/** A toggle is filled while it is on and outlined while it is off. */
export function actionProminence(
  prominence: ActionProminence,
  selected?: boolean,
): ActionProminence {
  if (selected === undefined) return prominence;
  return selected ? "primary" : "secondary";
}

export const actionFills = (prominence: ActionProminence, fill?: boolean): boolean =>
  fill ?? (prominence === "primary" || prominence === "destructive");

export function actionAccessibilityState(
  inactive: boolean,
  selected?: boolean,
): AccessibilityState | undefined {
  if (!inactive && selected === undefined) return undefined;
  return {
    ...(inactive ? { disabled: true } : undefined),
    ...(selected === undefined ? undefined : { selected }),
  };
}

/** Without a border colour there is no border. */
export interface ActionColors {
  background: string;
  label: string;
  border?: string;
}

export function actionColors(
  { prominence, variant }: ActionLook,
  effective: ActionProminence,
  fills: boolean,
  tokens: DesignTokens,
): ActionColors {
  const background = "transparent";
  if (variant === "text") {
    return { background, label: prominence === "destructive" ? tokens.destructive : tokens.link };
  }
  const filled = { background: tokens.primary, label: tokens.primaryForeground };
  if (variant === "rectangular") {
    return effective === "primary"
      ? { ...filled, border: tokens.primary }
      : { background: tokens.card, label: tokens.foreground, border: tokens.foreground };
  }
  switch (effective) {
    case "primary":
      return filled;
    case "destructive":
      return fills
        ? { background: tokens.destructiveFill, label: tokens.destructiveForeground }
        : { background, label: tokens.destructive, border: tokens.border };
    case "secondary":
      return { background, label: tokens.foreground, border: tokens.border };
    case "quiet":
      return { background, label: tokens.mutedForeground };
    case "plain":
      break;
  }
  return { background, label: tokens.foreground };
}

export interface ActionMetrics {
  minHeight?: number;
  borderRadius: number;
  paddingHorizontal: number;
  paddingVertical: number;
  fontSize: number;
  fontWeight: (typeof fontWeight)[keyof typeof fontWeight];
}

const isLightWeight = (prominence: ActionProminence) =>
  prominence === "plain" || prominence === "quiet";

/** The first that applies. */
export function actionMetrics({ prominence, variant, size }: ActionLook): ActionMetrics {
  const { regular, medium, semibold } = fontWeight;
  if (variant === "rectangular") return metrics(44, 9, 16, 12, 15, semibold);
  if (variant === "text") {
    return metrics(prominence === "destructive" ? 44 : undefined, 12, 0, 8, 16, medium);
  }
  const light = isLightWeight(prominence);
  if (size === "compact") return metrics(undefined, 12, 6, 6, 13, light ? regular : semibold);
  if (light) return metrics(undefined, 12, 0, 8, prominence === "quiet" ? 15 : 17, regular);
  return metrics(48, 12, 16, 12, 16, semibold);
}

const metrics = (
  minHeight: number | undefined,
  borderRadius: number,
  paddingHorizontal: number,
  paddingVertical: number,
  fontSize: number,
  weight: ActionMetrics["fontWeight"],
): ActionMetrics => ({
  minHeight,
  borderRadius,
  paddingHorizontal,
  paddingVertical,
  fontSize,
  fontWeight: weight,
});
