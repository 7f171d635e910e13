import { isSsoCallback } from "../sign-in/single-sign-on.ts";
import { closeSettingsSheet, isSettingsLink } from "../settings/settings-sheet.ts";

/** Every address that the system hands to the app passes here first. Null opens nothing. */
export function redirectSystemPath({ path }: { path: string }): string | null {
  if (isSsoCallback(path)) return null;
  if (!isSettingsLink(path)) closeSettingsSheet();
  return path;
}
