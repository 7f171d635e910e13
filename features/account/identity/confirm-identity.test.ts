import { expect, test } from "vitest";
import { type AccountSecurity, legacyAccountSecurity } from "#contract/account/security.ts";
import {
  confirmIdentityOnDevice,
  type IdentityMethod,
  NEW_CODE,
  type ProofAnswer,
} from "./confirm-identity.ts";

/** Plays a person and a server that accepts "right", and tells what happened. */
async function confirm(
  account: Partial<AccountSecurity>,
  answers: ProofAnswer[],
  choice?: IdentityMethod,
) {
  const story: string[] = [];
  const outcome = await confirmIdentityOnDevice({
    fetchAccountSecurity: async () => ({ ...legacyAccountSecurity, ...account }),
    async confirmIdentity(proof) {
      if (!Object.values(proof).includes("right")) throw new Error("wrong");
    },
    async requestIdentityCode() {
      if (story.includes("mail")) throw new Error("too many mails");
      story.push("mail");
    },
    reauthenticate: async () => true,
    async choose(methods) {
      story.push(methods.join(" or "));
      return choice;
    },
    async ask(kind, error) {
      story.push(error ? `${kind}, ${error}` : kind);
      return answers.shift();
    },
    errorText: (failure) => (failure instanceof Error ? failure.message : ""),
  });
  return [...story, outcome];
}

const sso = { hasPassword: false, sso: { name: "Example ID" } };
const both = { ...sso, ssoLinked: true, emailDeletion: true };

test("a password is asked for at once, and sent as it was typed", async () => {
  expect(await confirm({}, [" right", "right"])).toEqual(["password", "password, wrong", true]);
  expect(await confirm({}, [undefined])).toEqual(["password", false]);
});

test("a code is trimmed, and a failure to mail another one doesn't end the question", async () => {
  expect(await confirm(both, ["1", NEW_CODE, " right "], "email")).toEqual([
    "sso or email",
    "mail",
    "code",
    "code, wrong",
    "code, too many mails",
    true,
  ]);
});

test("single sign-on counts only for a linked account", async () => {
  expect(await confirm(both, [], "sso")).toEqual(["sso or email", true]);
  expect(await confirm({ ...sso, emailDeletion: true }, [])).toEqual(["email", false]);
  await expect(confirm(sso, [])).rejects.toThrow("Could not continue");
});
