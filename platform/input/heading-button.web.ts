export type * from "./heading-button.ts";

export const headingButton = { accessibilityRole: "button" } as const;

export const headingAround = (level: number, label: string): object => ({
  role: "heading",
  "aria-level": level,
  "aria-label": label,
});
