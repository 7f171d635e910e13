import { t } from "#i18n/t.ts";
import { hasBrowserSession } from "#platform/device/browser-session.ts";
import { continueWithSso } from "#ui/sign-in/single-sign-on.ts";

/** Single sign-on for someone who is signed in. A browser can't do it, and fails by saying so. */
export async function continueWithOwnSso(mode: "link" | "reauthenticate", provider: string) {
  if (hasBrowserSession) return continueWithSso(mode);
  throw new Error(t("To continue with {name}, use the app on your phone.", { name: provider }));
}
