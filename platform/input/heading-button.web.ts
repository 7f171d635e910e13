export type * from "./heading-button.ts";

export const headingButton = { accessibilityRole: "button" } as const;
