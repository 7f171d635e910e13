import { useEffect } from "react";
import { currentSessionGeneration } from "#client/session/session.ts";
import { useScreenFocused } from "#features/avatars/on-screen.tsx";
import { explicitSignInRoute, replaceWithSignIn, signUpRoute } from "#ui/frame/routes.ts";
import { InboxIndicator } from "./inbox-indicator.tsx";

/** A home screen that lies under another one waits until it is seen. */
export function SignInRedirect() {
  const isFocused = useScreenFocused();
  useEffect(() => {
    if (!isFocused) return;
    // Who was signed in a moment ago has an account.
    replaceWithSignIn(currentSessionGeneration() > 0 ? explicitSignInRoute : signUpRoute);
  }, [isFocused]);
  return <InboxIndicator />;
}
