/**
 * A heading that can be pressed is a button inside a heading in a browser. A phone knows one role for
 * each view, and a screen reader says anyway that it can be pressed.
 */
export const headingButton: { accessibilityRole: "header" | "button" } = {
  accessibilityRole: "header",
};

/** Goes onto the view around the button. On a phone it would be a second stop with the same name. */
export const headingAround = (_level: number, _label: string): object => ({});
