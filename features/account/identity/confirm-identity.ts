import type { AccountSecurity } from "#contract/account/security.ts";
import { t } from "#i18n/t.ts";

export type IdentityMethod = "sso" | "email";
export type ProofKind = "password" | "code";

/** The answer of someone who wants another code mailed. */
export const NEW_CODE = Symbol("new code");

/** Undefined for "Cancel". */
export type ProofAnswer = string | typeof NEW_CODE | undefined;

export interface IdentityOperations {
  fetchAccountSecurity: () => Promise<AccountSecurity>;
  confirmIdentity: (proof: { password: string } | { code: string }) => Promise<void>;
  requestIdentityCode: () => Promise<void>;
  /** Gets the name of the identity provider. False when the person gives up there. */
  reauthenticate: (provider: string) => Promise<boolean>;
  choose: (methods: IdentityMethod[]) => Promise<IdentityMethod | undefined>;
  /** `error` is that of the last attempt. */
  ask: (kind: ProofKind, error: string | null) => Promise<ProofAnswer>;
  errorText: (failure: unknown) => string;
}

/** Has the person prove who they are. False when they give up. */
export async function confirmIdentityOnDevice(operations: IdentityOperations): Promise<boolean> {
  const { hasPassword, sso, ssoLinked, emailDeletion } = await operations.fetchAccountSecurity();
  if (hasPassword) return askUntilAccepted("password", operations);

  const methods: IdentityMethod[] = [];
  if (sso && ssoLinked) methods.push("sso");
  if (emailDeletion) methods.push("email");
  if (methods.length === 0) throw new Error(t("Could not continue"));

  const method = await operations.choose(methods);
  if (method === "sso" && sso) return operations.reauthenticate(sso.name);
  if (method !== "email") return false;
  await operations.requestIdentityCode();
  return askUntilAccepted("code", operations);
}

/** The server limits the attempts, and says so in the dialog like any other refusal. */
async function askUntilAccepted(kind: ProofKind, operations: IdentityOperations) {
  let error: string | null = null;
  for (;;) {
    const answer = await operations.ask(kind, error);
    try {
      if (answer === NEW_CODE) {
        error = null;
        await operations.requestIdentityCode();
        continue;
      }
      const text = kind === "code" ? answer?.trim() : answer;
      if (!text) return false;
      await operations.confirmIdentity(kind === "code" ? { code: text } : { password: text });
      return true;
    } catch (failure) {
      error = operations.errorText(failure);
    }
  }
}
