/*
 * Lists, renames and deletes the passkeys of the signed-in person. Each request builds its target
 * anew from the current server and session headers, so a change of either counts from the next
 * request on. Failed replies become errors through refusalOf, whichever function met them.
 */
import { type AuthTarget, getAuth, postAuth, refusal } from "#client/account/auth-request.ts";
import type { JsonReply } from "#client/api/fetch-json.ts";
import { authHeaders } from "#client/api/request-context.ts";
import { currentApiBase } from "#client/session/server.ts";
import { t } from "#i18n/t.ts";
import { asRecord } from "#shared/net/as-record.ts";

export interface PasskeyEntry {
  id: string;
  name: string | null;
  /** As the server wrote it; "" when it didn't. */
  createdAt: string;
}

/** Fails with a text for people, unless the server did what was asked. */
export function checkPasskeyReply(reply: JsonReply): void {
  if (reply.response.ok && !reply.invalidJson) return;
  throw refusalOf(reply);
}

/**
 * A session that is not fresh gets a text of its own, because the person can mend that by signing
 * in again.
 */
const refusalOf = (reply: JsonReply) =>
  asRecord(reply.body)["code"] === "SESSION_NOT_FRESH"
    ? new Error(t("Sign in again"))
    : refusal(reply);

const signedInTarget = async (): Promise<AuthTarget> => ({
  apiBase: currentApiBase(),
  headers: await authHeaders(),
});

export async function listPasskeys(): Promise<PasskeyEntry[]> {
  const reply = await getAuth(await signedInTarget(), "passkey/list-user-passkeys");
  checkPasskeyReply(reply);
  if (!Array.isArray(reply.body)) throw new Error(t("Could not continue"));
  // An entry without a string id yields an empty array, which flatMap drops, so one odd entry does
  // not spoil the list.
  return reply.body.map(asRecord).flatMap(readEntry);
}

function readEntry({ id, name, createdAt }: Readonly<Record<string, unknown>>): PasskeyEntry[] {
  if (typeof id !== "string") return [];
  return [
    {
      id,
      name: typeof name === "string" && name.trim() ? name : null,
      createdAt: typeof createdAt === "string" ? createdAt : "",
    },
  ];
}

/**
 * Only the status decides here. Unlike checkPasskeyReply, this does not look at invalidJson.
 */
async function postPasskey(path: string, body: object) {
  const reply = await postAuth(await signedInTarget(), `passkey/${path}`, body);
  if (!reply.response.ok) throw refusalOf(reply);
}

export const renamePasskey = (id: string, name: string): Promise<void> =>
  postPasskey("update-passkey", { id, name });

export const deletePasskey = (id: string): Promise<void> => postPasskey("delete-passkey", { id });
