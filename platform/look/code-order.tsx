import type { ReactNode } from "react";
import { rightToLeftWords } from "#shared/text/right-to-left.ts";

/**
 * Code runs from left to right. Hebrew or Arabic words in it stay readable, but could else move a "#"
 * before the command that it stands behind.
 */
export const inCodeOrder = (code: string): ReactNode =>
  // A phone has no element for this, but a mark that counts as a Latin letter.
  code.replace(rightToLeftWords, "$1\u200E").replace(/^|$/gm, "\u200E");

/** For the text around it. */
export const codeDirection: object = {};
