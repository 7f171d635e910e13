/**
 * A heading that can be pressed is a button inside a heading in a browser. A phone knows one role for
 * each view, and a screen reader says anyway that it can be pressed.
 */
export const headingButton: { accessibilityRole: "header" | "button" } = {
  accessibilityRole: "header",
};
