import { type Href, router } from "expo-router";
import { currentApiBase } from "#client/session/server.ts";
import { currentSessionGeneration } from "#client/session/session.ts";

export type AuthMode = "in" | "up";

/** Without a mode the screen offers to sign up. */
export const signUpRoute = "/sign-in";
export const explicitSignInRoute = { pathname: "/sign-in", params: { mode: "in" } } as const;

export const initialAuthMode = (mode: unknown): AuthMode => (mode === "in" ? "in" : "up");

let isAccountDeleted = false;

/** Someone who has deleted their account is offered a new one, until the next sign-in. */
export function noteAccountDeleted(isDeleted: boolean): void {
  isAccountDeleted = isDeleted;
}

/** Nothing of the last session stays open underneath. */
export function replaceWithSignIn(
  route: typeof signUpRoute | typeof explicitSignInRoute = isAccountDeleted
    ? signUpRoute
    : explicitSignInRoute,
): void {
  router.dismissTo("/");
  router.replace(route);
}

let wanted: { href: Href; apiBase: string } | undefined;

/**
 * For a screen that finds no token. Who was signed in a moment ago has an account. Whoever came by a
 * link gets to see its screen once they are signed in.
 */
export function leadToSignIn(link?: Href): void {
  const wasSignedIn = currentSessionGeneration() > 0;
  if (wasSignedIn) wanted = undefined;
  else if (link !== undefined) wanted = { href: link, apiBase: currentApiBase() };
  replaceWithSignIn(wasSignedIn ? undefined : signUpRoute);
}

/** Gives it out once, and only to someone who has signed in at the server that the link was for. */
export function takeWantedScreen(): Href | undefined {
  const screen = wanted;
  wanted = undefined;
  return screen?.apiBase === currentApiBase() ? screen.href : undefined;
}
