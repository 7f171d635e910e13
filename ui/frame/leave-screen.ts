import { router } from "expo-router";

/** Back to where one came from, or home from a screen that the app was opened with. */
export function leaveScreen(): void {
  if (router.canGoBack()) router.back();
  else router.replace("/");
}
