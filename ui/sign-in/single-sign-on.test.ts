/*
 * Runs continueWithSso against a test service, with a function in place of the system's browser as
 * its second argument. Such a function receives the page and the callback and decides how the flow
 * comes back: with the server's own redirect, a fixed address, another account's session, or a
 * cancel. The tests then look at the result and at which session token is stored.
 */
import { expect, test } from "vitest";
import { signUp } from "#client/account/sign-in.ts";
import { loadSessionToken } from "#client/session/session.ts";
import type { OpenBrowserSession } from "#platform/device/browser-session.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { continueWithSso, isSsoCallback } from "./single-sign-on.ts";

const service = serviceForEachTest({ upTo: "server" });

/** The system's browser: follows the server's page to where it leads. */
const browser: OpenBrowserSession = async (page) => {
  // Manual keeps fetch from following the redirect, so that its location header can be read as the
  // way back.
  const reply = await fetch(page, { redirect: "manual" });
  return { type: "success", url: reply.headers.get("location") ?? "" };
};
const comesBackWith =
  (url: string): OpenBrowserSession =>
  async () => ({ type: "success", url });

/**
 * Brings back a working session of a newly made account, so only the comparison of user ids can
 * turn it down.
 */
const asSomeoneElse: OpenBrowserSession = async (_, callback) => {
  const other = { email: "eve@example.com", password: "correct horse" };
  const init = { method: "POST", body: JSON.stringify(other) };
  const reply = await fetch(`${service.url}/api/auth/sign-up/email`, init);
  const cookie = `better-auth.session_token=${reply.headers.get("set-auth-token")}`;
  return { type: "success", url: `${callback}?cookie=${encodeURIComponent(cookie)}` };
};

test("signing in through the provider, one flow at a time", async () => {
  // The first call marks its flow as running before it awaits anything, so the second finds the
  // mark and answers false at once.
  const flows = [continueWithSso("sign-in", browser), continueWithSso("sign-in", browser)];
  expect(await Promise.all(flows)).toEqual([true, false]);
  expect(await loadSessionToken()).not.toBe("");
});

test("proving to be there renews the session; linking leaves it as it is", async () => {
  await signUp("ada@example.com", "correct horse", "Ada");
  const first = await loadSessionToken();
  expect(await continueWithSso("link", browser)).toBe(true);
  expect(await loadSessionToken()).toBe(first);
  expect(await continueWithSso("reauthenticate", browser)).toBe(true);
  const second = await loadSessionToken();
  expect(second).not.toBe(first);
  // The owner is checked before the token is stored, which is why the session from the step before
  // is still there afterwards.
  const stolen = continueWithSso("reauthenticate", asSomeoneElse);
  await expect(stolen).rejects.toThrow("Could not continue");
  expect(await loadSessionToken()).toBe(second);
});

// A wrong host, scheme or path is refused before the cookie is read. In the fifth case %0A decodes
// to a line break, which no header may hold, so it counts as no cookie at all.
test.for([
  ["tovela://account?cookie=x", "Could not continue"],
  ["https://sign-in?cookie=x", "Could not continue"],
  ["tovela://sign-in/deeper?cookie=x", "Could not continue"],
  ["tovela://sign-in", "Sign-in did not return a session"],
  ["tovela://sign-in?cookie=a%0Ab", "Sign-in did not return a session"],
  ["tovela://sign-in?error=account_not_linked", "Sign in to your existing account to link SSO"],
])("coming back with %s fails: %s", async ([url, message]) => {
  await expect(continueWithSso("sign-in", comesBackWith(url!))).rejects.toThrow(message);
});

test("closing the browser is no failure", async () => {
  expect(await continueWithSso("sign-in", async () => ({ type: "cancel" }))).toBe(false);
});

test("only the way back of the running flow is kept from the router", async () => {
  const back = "tovela://sign-in?cookie=x";
  // The checks sit inside the browser function because the way back is known only while the flow
  // runs.
  await continueWithSso("sign-in", async () => {
    expect(isSsoCallback(back)).toBe(true);
    expect(isSsoCallback("/sign-in?cookie=x")).toBe(true);
    expect(isSsoCallback("tovela://thread?botId=sign-in")).toBe(false);
    expect(isSsoCallback("tovela://account")).toBe(false);
    return { type: "dismiss" };
  });
  expect(isSsoCallback(back)).toBe(false);
});
