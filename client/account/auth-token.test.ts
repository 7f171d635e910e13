/*
 * Builds replies from headers and a JSON value and compares the token that `tokenFromAuthResponse`
 * finds in them.
 */
import { expect, test } from "vitest";
import { tokenFromAuthResponse } from "./auth-token.ts";

const body = { token: "body", session: { token: "nested" } };

// In the row with "%" the header can't be decoded, and the token in the body isn't taken instead.
test.for([
  [{ "set-auth-token": "a%2Bb", "set-cookie": "better-auth.session_token=c" }, body, "a+b"],
  [{ "set-cookie": "x=1, __Secure-better-auth.session_token=c%3D; Path=/" }, body, "c="],
  [{ "set-cookie": "not-better-auth.session_token=c" }, body, "body"],
  [{ "set-auth-token": "%" }, body, ""],
  [{}, body, "body"],
  [{}, { token: "", session: { token: "nested" } }, "nested"],
  [{}, { token: null }, ""],
  [{}, undefined, ""],
] as const)("%o with %o carries %j", ([headers, json, token]) => {
  expect(tokenFromAuthResponse(new Response(null, { headers: { ...headers } }), json)).toBe(token);
});
