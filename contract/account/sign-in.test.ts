/*
 * Tests how an older server's sign-in reply is filled in, and which paths a sign-in may return to.
 */
import { expect, test } from "vitest";
import { legacyAuthCapabilitiesSchema, signInReturnPath } from "./sign-in.ts";

test("an older server's reply reads as password sign-in alone", () => {
  const reply = { passwordReset: true, resetUrl: null };
  expect(legacyAuthCapabilitiesSchema.parse(reply)).toEqual({
    ...reply,
    passwordAuth: true,
    sso: null,
  });
  // The strict schema refuses the `sso` key even when it is null.
  expect(legacyAuthCapabilitiesSchema.safeParse({ ...reply, sso: null }).success).toBe(false);
});

test.each([
  "/app",
  "/app?settings=usage",
  "/app/g",
  "/app/g/team_1",
  "/admin/",
  "/mcp/oauth/callback?code=1",
])("a sign-in may return to %s", (path) => {
  expect(signInReturnPath(path)).toBe(path);
});

// "/admin" fails because only "/admin/" is listed, and the callback path needs its "?". In
// "/app/bot\n", the pattern's end doesn't match before a line break.
test.each([
  undefined,
  "",
  "/admin",
  "/admin/users",
  "//evil.example/app",
  "/app/x/y",
  "/app/bot\n",
  "/mcp/oauth/callback",
])("a sign-in doesn't return to %s", (path) => {
  expect(signInReturnPath(path)).toBe("/app");
});
