/*
 * Tests how logins are stored, read back and matched to what a bot asked for. The cases cover both
 * stored forms, the limits on fields, and errors that must not reveal a secret.
 */
import { expect, test } from "vitest";
import {
  LoginSecretValue,
  decodeLoginSecret,
  encodeLoginSecret,
  loginAnswerValue,
  loginCardFields,
} from "./logins.ts";

const field = (label: string, value: string, hidden = false) => ({ label, value, hidden });

test("the stored text keeps hidden values as they were typed", () => {
  const login = { fields: [field(" Email ", " a@b.c "), field("PIN", " ", true)] };
  const text =
    '{"fields":[{"label":"Email","value":"a@b.c","hidden":false},{"label":"PIN","value":" ","hidden":true}]}';
  // Comparing the exact text also fixes the order of the keys. The PIN " " survives because hidden
  // values aren't trimmed before the check for emptiness.
  expect(encodeLoginSecret(login)).toBe(text);
  expect(decodeLoginSecret(text)).toEqual({
    fields: [field("Email", "a@b.c"), field("PIN", " ", true)],
  });
});

test.each([
  [[field("Email", "a"), field(" email ", "b")], [], "Give each field a different label"],
  [[field("Email", "a"), field("Name", "  ")], ["fields", 1], "Enter a value"],
  [
    ["a", "b", "c", "d"].map((label) => field(label, "x".repeat(4096), true)),
    [],
    "This login is too long",
  ],
])("refuses %j", (fields, path, message) => {
  // Rules about the whole login report an empty path, those about one field its index. In the last
  // case each value is within its own limit, but four of 4096 characters make 16,384 before labels
  // and punctuation.
  expect(LoginSecretValue.safeParse({ fields }).error?.issues).toMatchObject([{ path, message }]);
});

test("logins stored in the older form", () => {
  const text = JSON.stringify({ username: " me ", password: " pw " });
  // The older form is returned without passing through `LoginSecretValue`, so even the visible
  // user name keeps its blanks.
  expect(decodeLoginSecret(text)).toEqual({
    fields: [field("Username", " me "), field("Password", " pw ", true)],
  });
});

test.each(["hunter2", '{"fields":[{"label":"PIN","value":"hunter2"}]}'])(
  "the error for %s doesn't tell the secret",
  (text) => {
    // The first text fails in the JSON parser, the second in the schema because `hidden` is
    // missing. Both the printed and the serialised error are searched, as details may appear in
    // only one of them.
    expect(() => decodeLoginSecret(text)).toThrow(
      expect.toSatisfy(
        (error) =>
          error instanceof Error &&
          error.cause === undefined &&
          !`${String(error)}${JSON.stringify(error)}`.includes("hunter2"),
      ),
    );
  },
);

test("a login form masks every field that a bot named", () => {
  expect(loginCardFields()).toEqual([field("Username", ""), field("Password", "", true)]);
  expect(loginCardFields(["Email"])).toEqual([field("Email", "", true)]);
});

const email = field("Email", "a@b.c");
const pin = field("PIN", "1234", true);
// The last column tells whether the answer is accepted. Null labels stand for Username and
// Password, and rows must match the labels by position. The blank Email fits its label but is
// refused later, when trimming leaves it empty.
test.each([
  ["user name", null, { answer: "pw", username: "me" }, true],
  ["user name for other fields", ["Email", "Password"], { answer: "pw", username: "me" }, false],
  ["rows", ["Email", "PIN"], { answer: "", fields: [email, pin] }, true],
  ["rows in another order", ["Email", "PIN"], { answer: "", fields: [pin, email] }, false],
  ["too few rows", ["Email", "PIN"], { answer: "", fields: [email] }, false],
  ["rows and text", ["Email"], { answer: "x", fields: [email] }, false],
  ["an empty value", ["Email"], { answer: "", fields: [field("Email", " ")] }, false],
  ["text alone", null, { answer: "pw" }, false],
])("an answer with %s", (_, labels, answer, accepted) => {
  expect(loginAnswerValue(labels, answer) != null).toBe(accepted);
});
