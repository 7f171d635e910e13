import { router } from "expo-router";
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

/** For a screen that finds no token. Who was signed in a moment ago has an account. */
export const leadToSignIn = (): void =>
  replaceWithSignIn(currentSessionGeneration() > 0 ? undefined : signUpRoute);
