import { type Href, router } from "expo-router";
import { knownMe } from "#client/session/known-me.ts";
import { currentApiBase } from "#client/session/server.ts";
import { currentSessionGeneration } from "#client/session/session.ts";
import { readAwaitedCode, type WantedScreen } from "./awaited-code.ts";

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

let wanted: WantedScreen | undefined = readAwaitedCode()?.wanted;

export const wantedScreen = (): WantedScreen | undefined => wanted;

const routeAfterSession = () => (isAccountDeleted ? signUpRoute : explicitSignInRoute);

/** Nothing of the last session stays open underneath, and no link of its person is followed any more. */
export function replaceWithSignIn(
  route: typeof signUpRoute | typeof explicitSignInRoute = routeAfterSession(),
): void {
  wanted = undefined;
  openSignIn(route);
}

function openSignIn(route: Href) {
  router.dismissTo("/");
  router.replace(route);
}

/**
 * For a screen that finds no token, and for a session that the server has ended. Who was signed in a
 * moment ago has an account. Whoever signs in gets to see the screen of `link`, or `userId` alone.
 */
export function leadToSignIn(link?: Href, userId?: string): void {
  if (link !== undefined) wanted = { href: link, apiBase: currentApiBase(), userId };
  openSignIn(currentSessionGeneration() > 0 ? routeAfterSession() : signUpRoute);
}

/** For somebody who has chosen another screen since. */
export const forgetWantedScreen = (): void => void (wanted = undefined);

/** Leads there once, and only someone for whom it is, at its own server. */
export function openWantedScreen(): void {
  const screen = wanted;
  wanted = undefined;
  if (screen?.apiBase !== currentApiBase()) return;
  if (screen.userId === undefined || screen.userId === knownMe()?.userId) {
    router.navigate(screen.href);
  }
}
