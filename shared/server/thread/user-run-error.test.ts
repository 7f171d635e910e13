/*
 * Checks what is left of an error's text before it is stored: stack lines go, file paths become
 * `[path]`, web addresses stay, and database failures or empty texts become one general message.
 */
import { expect, test } from "vitest";
import { userRunError } from "./user-run-error.ts";

test.each([
  [new Error("Bad thing\n    at run (/srv/app/x.ts:1:2)\n  at a (native)"), "Bad thing"],
  [
    new Error("Can't open /srv/my-app/key.pem:12 or file:///etc/x y"),
    "Can't open [path] or [path] y",
  ],
  [new Error("see https://a.b/docs/x.html"), "see https://a.b/docs/x.html"],
  [new Error("\nInvalid `db.run.find()` invocation in"), "Internal server error"],
  [new Error("x\nConnection terminated unexpectedly."), "Internal server error"],
  [new Error("AcmeClientKnownError: x"), "Internal server error"],
  [Object.assign(new Error("x"), { name: "DriverAdapterError" }), "Internal server error"],
  ["", "Internal server error"],
])("the error %s is stored as %s", (error, text) => {
  // With `AcmeClient` named, names that begin with `DriverAdapter` still count as the database's.
  expect(userRunError(error, "AcmeClient")).toBe(text);
});
