/*
 * Checks which addresses are passed on unchanged and which are stopped.
 */
import { expect, test } from "vitest";
import { redirectSystemPath } from "./incoming-links.ts";

// Parameter names are decoded before they are compared, so `%63ookie` is caught too. A mere value
// of `cookie` passes.
test.for([
  ["tovela://sign-in?cookie=better-auth.session_token%3Dx", null],
  ["/account?error=&%63ookie=x", null],
  ["tovela://sign-in?mode=in", "tovela://sign-in?mode=in"],
  ["tovela://thread?botId=cookie", "tovela://thread?botId=cookie"],
] as const)("the router gets no session from a link: %s", ([path, passedOn]) => {
  expect(redirectSystemPath({ path })).toBe(passedOn);
});
