import { useEffect } from "react";
import { useScreenFocused } from "#features/avatars/on-screen.tsx";
import { leadToSignIn } from "#ui/frame/sign-in-routes.ts";
import { InboxIndicator } from "./inbox-indicator.tsx";

/** A home screen that lies under another one waits until it is seen. */
export function SignInRedirect() {
  const isFocused = useScreenFocused();
  useEffect(() => {
    if (isFocused) leadToSignIn();
  }, [isFocused]);
  return <InboxIndicator />;
}
