import { commandVariableName, commandVariableProblem } from "#contract/tools/command-variables.ts";
import { encodeLoginSecret, LoginSecretValue } from "#contract/tools/logins.ts";
import {
  type BotSecretAuth,
  type BotSecretMetadata,
  BotSecretName,
} from "#contract/tools/secrets.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { showAddress } from "#shared/text/hidden-characters.ts";
import { type LoginFieldRow, secretDestinationLabel } from "#ui/secrets/secret-fields.ts";

export type CredentialKind = BotSecretAuth["type"];

/** One that can be shown and replaced. Any other can only be removed. */
export type ReadableCredential = BotSecretMetadata & { auth: BotSecretAuth };

export interface CredentialDestination {
  name: string;
  origin?: string;
  auth: BotSecretAuth;
}

/** A new credential without its secret, as typed. It keeps the fields of every kind. */
export interface CredentialDraft {
  name: string;
  origin: string;
  type: CredentialKind;
  headerName: string;
  basicUsername: string;
}

/** The secret as typed: `fields` for a website login, `value` for every other kind. */
export interface SecretEntry {
  value: string;
  fields: readonly LoginFieldRow[];
}

export const EMPTY_DRAFT: CredentialDraft = {
  name: "",
  origin: "",
  type: "bearer",
  headerName: "",
  basicUsername: "",
};

const isName = (name: string) => BotSecretName.safeParse(name).success;

export function readableCredential(credential: BotSecretMetadata): ReadableCredential | null {
  const { name, auth } = credential;
  return auth && isName(name) ? { ...credential, auth } : null;
}

export const credentialDetail = (
  { name, origin, auth }: BotSecretMetadata,
  t: Translate = translate,
): string => (auth ? secretDestinationLabel({ name, origin, auth }, t) : showAddress(origin));

export function credentialNameProblem(draft: CredentialDraft): "invalid" | "reserved" | undefined {
  const name = draft.name.trim();
  if (name === "") return undefined;
  if (!isName(name)) return "invalid";
  if (draft.type !== "command") return undefined;
  return commandVariableProblem(commandVariableName(name)) ? "reserved" : undefined;
}

export function credentialAuth({
  type,
  headerName,
  basicUsername,
}: CredentialDraft): BotSecretAuth {
  if (type === "header") return { type, name: headerName.trim() };
  if (type === "basic") return { type, username: basicUsername.trim() };
  return { type };
}

export const credentialDestination = (
  name: string,
  origin: string,
  auth: BotSecretAuth,
): CredentialDestination => (auth.type === "command" ? { name, auth } : { name, origin, auth });

export const draftDestination = (draft: CredentialDraft): CredentialDestination =>
  credentialDestination(draft.name.trim(), draft.origin.trim(), credentialAuth(draft));

export const secretReady = (kind: CredentialKind, { value, fields }: SecretEntry): boolean =>
  kind === "login" ? LoginSecretValue.safeParse({ fields }).success : value !== "";

export function draftReady(draft: CredentialDraft, entry: SecretEntry): boolean {
  const { name, origin, type, headerName, basicUsername } = draft;
  const required = [
    name,
    ...(type === "command" ? [] : [origin]),
    ...(type === "header" ? [headerName] : []),
    ...(type === "basic" ? [basicUsername] : []),
  ];
  const isFilledIn = required.every((text) => text.trim() !== "");
  return isFilledIn && !credentialNameProblem(draft) && secretReady(type, entry);
}

/** Only for an entry that is ready. */
export const credentialValue = (kind: CredentialKind, { value, fields }: SecretEntry): string =>
  kind === "login" ? encodeLoginSecret({ fields: [...fields] }) : value;

export const withoutSecrets = ({ fields }: SecretEntry): SecretEntry => ({
  value: "",
  fields: fields.map((row) => ({ ...row, value: "" })),
});

export const withCredential = (list: readonly BotSecretMetadata[], saved: BotSecretMetadata) =>
  list.some(({ name }) => name === saved.name)
    ? list.map((credential) => (credential.name === saved.name ? saved : credential))
    : [...list, saved];
