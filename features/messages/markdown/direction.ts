import { deviceLocale } from "#platform/device/locale.ts";
import { rightToLeft } from "#shared/text/right-to-left.ts";

const rightToLeftLetter = new RegExp(`^${rightToLeft}`, "u");

/** The first letter decides; without one a text reads from left to right. */
export const isRightToLeft = (text: string): boolean =>
  rightToLeftLetter.test(/\p{L}/u.exec(text)?.[0] ?? "");

/** Whether a text reads against the direction in which the interface is laid out. */
export const runsAgainstInterface = (text: string): boolean =>
  isRightToLeft(text) !== deviceLocale.isRightToLeft();
