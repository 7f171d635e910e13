import type { Translate } from "#i18n/t.ts";

/** Also for a level that a newer server knows. */
export function thinkingLevelLabel(level: string, t: Translate): string {
  const labels = new Map([
    ["minimal", t("Minimal")],
    ["low", t("Low")],
    ["medium", t("Medium")],
    ["high", t("High")],
    ["xhigh", t("Extra high")],
    ["max", t("Max")],
  ]);
  return labels.get(level) ?? level.charAt(0).toUpperCase() + level.slice(1);
}
