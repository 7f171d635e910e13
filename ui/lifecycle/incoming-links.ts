import { closeSettingsSheet, isSettingsLink } from "../frame/settings-sheet.ts";
import { isSsoCallback } from "../sign-in/single-sign-on.ts";

/** A session comes back this way from the single sign-on, also to an app that was ended meanwhile. */
const carriesSession = (address: string) =>
  new URLSearchParams(address.split("?").slice(1).join("&")).has("cookie");

/** Every address that the system hands to the app passes here first. Null opens nothing. */
export function redirectSystemPath({ path }: { path: string }): string | null {
  if (isSsoCallback(path) || carriesSession(path)) return null;
  if (!isSettingsLink(path)) closeSettingsSheet();
  return path;
}
