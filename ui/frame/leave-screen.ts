import { router, useNavigation } from "expo-router";

/** Back to where one came from, or home from a screen that the app was opened with. */
export function leaveScreen(): void {
  if (router.canGoBack()) router.back();
  else router.replace("/");
}

/**
 * For a screen that belongs to a chat or a list. A reload leaves only home below it, and the way back
 * leads to its owner all the same.
 */
export function useLeaveTo(openOwner: () => void): () => void {
  const navigation = useNavigation();
  return function leaveOwnedScreen() {
    const { routes = [], index = 0 } = navigation.getState() ?? {};
    if (routes[index - 1]?.name === "index") openOwner();
    else leaveScreen();
  };
}
