import type { TextStyle } from "react-native";

/**
 * Code is drawn letter by letter from left to right. Hebrew or Arabic in it could else move a "#"
 * before the command that it stands behind.
 */
export interface CodeOrder {
  apply: (code: string) => string;
  style: TextStyle;
}

/** A phone has no style for this, but marks that hold for one line each. */
export const codeOrder: CodeOrder = {
  apply: (code) => code.replace(/.+/g, "\u200E\u202D$&\u202C"),
  style: {},
};
