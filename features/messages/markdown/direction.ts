import { deviceLocale } from "#platform/device/locale.ts";

const rightToLeftLetter =
  /^[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFF\u{10800}-\u{10FFF}\u{1E800}-\u{1EFFF}]/u;

/** The first letter decides; without one a text reads from left to right. */
export const isRightToLeft = (text: string): boolean =>
  rightToLeftLetter.test(/\p{L}/u.exec(text)?.[0] ?? "");

/** Whether a text reads against the direction in which the interface is laid out. */
export const runsAgainstInterface = (text: string): boolean =>
  isRightToLeft(text) !== deviceLocale.isRightToLeft();
