import type { KeyboardEvent } from "react";
import { deviceLocale } from "../device/locale.web.ts";
import type { SeparatorProps } from "./separator.ts";

export type * from "./separator.ts";

const STEP = 16;

export const separator = ({ label, value, min, max, onChange }: SeparatorProps): object => ({
  role: "separator",
  "aria-label": label,
  "aria-orientation": "vertical",
  "aria-valuenow": value,
  "aria-valuemin": min,
  "aria-valuemax": max,
  tabIndex: 0,
  onKeyDown(event: KeyboardEvent) {
    const step = deviceLocale.isRightToLeft() ? -STEP : STEP;
    const places: Partial<Record<string, number>> = {
      ArrowLeft: value - step,
      ArrowRight: value + step,
      Home: min,
      End: max,
    };
    const place = places[event.key];
    if (place === undefined) return;
    event.preventDefault();
    onChange(Math.min(max, Math.max(min, place)));
  },
});
