import { AccessibilityInfo } from "react-native";

/** Lets a screen reader say something that happened away from where the reader is. */
export type Announce = (text: string) => void;

export const announce: Announce = (text) => AccessibilityInfo.announceForAccessibility(text);

/** For the next person. Phones keep nothing of what was said. */
export const clearAnnouncements = (): void => {};
