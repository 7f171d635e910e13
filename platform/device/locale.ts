import { getLocales } from "expo-localization";
import { I18nManager } from "react-native";

export interface DeviceLocale {
  /** The user's languages, the preferred one first, as language tags. */
  languages(): string[];
  isRightToLeft(): boolean;
  /** Takes effect when the app starts again. */
  forceRightToLeft(rightToLeft: boolean): void;
  /** Tells screen readers in which language to read the app out. */
  speakAs(languageTag: string): void;
}

// The interface's language alone decides. While Android may follow the phone's, it does so whatever is
// forced, and turns the open app round when the phone's language is changed.
I18nManager.allowRTL(false);

export const deviceLocale: DeviceLocale = {
  languages: () => getLocales().map(({ languageTag }) => languageTag),
  isRightToLeft: () => I18nManager.isRTL,
  forceRightToLeft: (rightToLeft) => I18nManager.forceRTL(rightToLeft),
  speakAs() {}, // the phone recognises it
};
