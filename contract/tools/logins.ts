import { z } from "zod";
import { BOT_SECRET_VALUE_MAX_LENGTH } from "./secrets.ts";

/** A website login: labelled fields, stored as one credential value in the form of JSON. */

export const LOGIN_FIELD_LIMIT = 8;
export const DEFAULT_LOGIN_FIELD_LABELS = ["Username", "Password"] as const;

export const LoginFieldLabel = z.string().trim().min(1).max(64);
export type LoginFieldLabel = z.infer<typeof LoginFieldLabel>;

export const LoginFieldInput = z.object({
  label: LoginFieldLabel,
  value: z.string().max(4096),
  /** Shown masked, like a password. */
  hidden: z.boolean(),
});
export type LoginFieldInput = z.infer<typeof LoginFieldInput>;

/** The order of the keys is that of the stored text. */
export const LoginField = LoginFieldInput.transform(({ label, value, hidden }) => ({
  label,
  value: hidden ? value : value.trim(),
  hidden,
})).refine((field) => field.value !== "", "Enter a value");
export type LoginField = z.infer<typeof LoginField>;

const folded = (label: string) => label.trim().toLowerCase();

export function sameLoginFieldLabel(one: string, other: string): boolean {
  return folded(one) === folded(other);
}

const uniqueLabels = (labels: string[]) => new Set(labels.map(folded)).size === labels.length;
const repeatedLabel = "Give each field a different label";

export const LoginFieldLabels = z
  .array(LoginFieldLabel)
  .min(1)
  .max(LOGIN_FIELD_LIMIT)
  .refine(uniqueLabels, repeatedLabel);
export type LoginFieldLabels = z.infer<typeof LoginFieldLabels>;

export const LoginSecretValue = z
  .object({ fields: z.array(LoginField).min(1).max(LOGIN_FIELD_LIMIT) })
  .refine(({ fields }) => uniqueLabels(fields.map((field) => field.label)), repeatedLabel)
  .refine(
    (login) => JSON.stringify(login).length <= BOT_SECRET_VALUE_MAX_LENGTH,
    "This login is too long",
  );
export type LoginSecretValue = z.infer<typeof LoginSecretValue>;

export const LegacyLoginSecretValue = z.object({
  username: z.string().min(1).max(512),
  password: z.string().min(1).max(4096),
});
export type LegacyLoginSecretValue = z.infer<typeof LegacyLoginSecretValue>;

export function encodeLoginSecret(login: LoginSecretValue): string {
  return JSON.stringify(LoginSecretValue.parse(login));
}

export function decodeLoginSecret(text: string): LoginSecretValue {
  const stored = storedJson(text);
  const legacy = LegacyLoginSecretValue.safeParse(stored);
  if (!legacy.success) return LoginSecretValue.parse(stored);
  return { fields: userNameAndPassword(legacy.data.username, legacy.data.password) };
}

function storedJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    // The parser's own error quotes the text, and with it the secret.
    throw new SyntaxError("The stored login is not valid JSON");
  }
}

function userNameAndPassword(username: string, password: string): LoginFieldInput[] {
  const [usernameLabel, passwordLabel] = DEFAULT_LOGIN_FIELD_LABELS;
  return [
    { label: usernameLabel, value: username, hidden: false },
    { label: passwordLabel, value: password, hidden: true },
  ];
}

/** The empty rows of a login form. Which fields of a bot's own form are secret is unknown. */
export function loginCardFields(labels?: readonly string[] | null): LoginFieldInput[] {
  if (!labels) return userNameAndPassword("", "");
  return labels.map((label) => ({ label, value: "", hidden: true }));
}

export interface LoginAnswer {
  answer: string;
  fields?: LoginFieldInput[] | undefined;
  username?: string | undefined;
}

/** The login that an answer to a bot's question carries, if it fits what the bot asked for. */
export function loginAnswerValue(
  expectedLabels: readonly string[] | null | undefined,
  { answer, fields, username }: LoginAnswer,
): LoginSecretValue | undefined {
  if (fields && (answer !== "" || username != null)) return undefined;
  const rows = fields ?? (username == null ? undefined : userNameAndPassword(username, answer));
  const labels = expectedLabels ?? DEFAULT_LOGIN_FIELD_LABELS;
  const fits =
    rows?.length === labels.length && rows.every((row, at) => row.label.trim() === labels[at]);
  return fits ? LoginSecretValue.safeParse({ fields: rows }).data : undefined;
}
