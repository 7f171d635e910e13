import { expect, test } from "vitest";
import {
  type CredentialDraft,
  credentialNameProblem,
  credentialValue,
  draftDestination,
  draftReady,
  EMPTY_DRAFT,
  readableCredential,
} from "./credential-kinds.ts";

const row = (label: string, value: string, hidden: boolean) => ({ id: 0, label, value, hidden });
const entry = { value: " ", fields: [row(" User ", " ada ", false), row("Pin", " 1 ", true)] };
const draft = (changed: Partial<CredentialDraft>): CredentialDraft => ({
  ...EMPTY_DRAFT,
  name: " key ",
  origin: " https://example.com ",
  ...changed,
});

test.each<[Partial<CredentialDraft>, boolean, string?]>([
  [{}, true],
  [{ name: " " }, false],
  [{ name: "1st" }, false, "invalid"],
  [{ name: "path" }, true],
  [{ name: "ld-preload", type: "command" }, false, "reserved"],
  [{ origin: "" }, false],
  [{ origin: "", type: "command" }, true],
  [{ type: "header" }, false],
  [{ type: "basic", basicUsername: " " }, false],
  [{ type: "login" }, true],
])("the draft %o is ready: %s", (changed, isReady, problem) => {
  expect(draftReady(draft(changed), entry)).toBe(isReady);
  expect(credentialNameProblem(draft(changed))).toBe(problem);
});

test("what is sent depends on the chosen kind alone", () => {
  const all = { headerName: " X-Key ", basicUsername: "ada" };
  expect(draftDestination(draft({ ...all, type: "header" }))).toEqual({
    name: "key",
    origin: "https://example.com",
    auth: { type: "header", name: "X-Key" },
  });
  expect(draftDestination(draft({ ...all, type: "command" }))).toStrictEqual({
    name: "key",
    auth: { type: "command" },
  });
  expect(credentialValue("bearer", entry)).toBe(" ");
  expect(JSON.parse(credentialValue("login", entry)).fields).toEqual([
    { label: "User", value: "ada", hidden: false },
    { label: "Pin", value: " 1 ", hidden: true },
  ]);
});

test("a credential without a kind, or with a name that is no longer given, can't be read", () => {
  const stored = { name: "key", origin: "", createdAt: "", updatedAt: "" };
  expect(readableCredential({ ...stored, auth: null })).toBeNull();
  expect(readableCredential({ ...stored, name: "Key", auth: { type: "bearer" } })).toBeNull();
});
