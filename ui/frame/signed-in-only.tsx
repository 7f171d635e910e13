import { type Href, useIsFocused, usePathname } from "expo-router";
import { type ReactNode, useCallback, useEffect, useState } from "react";
import { currentSessionGeneration, loadSessionToken } from "#client/session/session.ts";
import { knownVerifiedUserId, lastVerifiedUserId } from "#client/session/verified-scope.ts";
import { useLatest } from "../hooks/use-latest.ts";
import { useSettledSession } from "../hooks/use-settled-session.ts";
import { leadToSignIn } from "./sign-in-routes.ts";
import { useOpenRouteParams } from "./use-route-params.ts";

/** Home looks for the token itself, while it loads the inbox. */
const unguarded = new Set(["sign-in", "server", "index"]);

/** The session in which a token was last seen: later screens of it render without a wait. */
let signedInGeneration: number | undefined;

/** Around each screen of the root stack. Opened without a token, it leads to the sign-in. */
export function SignedInOnly({ route, children }: { route: string; children: ReactNode }) {
  const generation = useSettledSession();
  const [isOpen, setOpen] = useState(
    () =>
      unguarded.has(route) ||
      signedInGeneration === currentSessionGeneration() ||
      knownVerifiedUserId() !== null,
  );
  const [isSignedOut, setSignedOut] = useState(false);

  useEffect(() => {
    if (isOpen || generation === undefined) return undefined;
    let isOver = false;
    async function check() {
      const token = await loadSessionToken();
      if (isOver) return;
      if (token) signedInGeneration = generation;
      setOpen(token !== "");
      setSignedOut(token === "");
    }
    void check();
    return () => {
      isOver = true;
    };
  }, [isOpen, generation]);

  if (isOpen) return children;
  return isSignedOut ? <SignInRedirect /> : null;
}

function SignInRedirect() {
  const isFocused = useIsFocused();
  const lead = useLeadToSignIn();
  useEffect(() => {
    if (isFocused) lead();
  }, [isFocused, lead]);
  return null;
}

/** Whoever signs in comes past these, or to them, by themselves. */
const onTheWayIn = new Set(["/", "/sign-in", "/server", "/signup-survey"]);

/**
 * Leads to the sign-in, and from there back to the screen that is open: anyone, or only the person
 * whose session has ended there.
 */
export function useLeadToSignIn(): () => void {
  const pathname = usePathname();
  const params = useOpenRouteParams();
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- the router came here by it
  const link = useLatest(onTheWayIn.has(pathname) ? undefined : ({ pathname, params } as Href));
  return useCallback(() => leadToSignIn(link(), lastVerifiedUserId()), [link]);
}
