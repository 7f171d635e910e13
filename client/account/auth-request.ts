import { fetchMobileJson, type JsonReply } from "../api/fetch-json.ts";
import { authResponseErrorText } from "../errors/error-text.ts";

/** Where a request about an account goes and, for someone signed in, with which headers. */
export interface AuthTarget {
  apiBase: string;
  headers?: Readonly<Record<string, string>>;
}

export function getAuth({ apiBase, headers }: AuthTarget, path: string): Promise<JsonReply> {
  const init = { headers: { origin: "tovela://", ...headers } };
  return fetchMobileJson(`${apiBase}/api/auth/${path}`, init, null);
}

export function postAuth(
  { apiBase, headers }: AuthTarget,
  path: string,
  body: object = {},
): Promise<JsonReply> {
  const init = {
    method: "POST",
    headers: { "content-type": "application/json", origin: "tovela://", ...headers },
    body: JSON.stringify(body),
  };
  return fetchMobileJson(`${apiBase}/api/auth/${path}`, init, null);
}

/** Fails with a text for people. A reply that is no JSON is fine as long as its status is. */
export function checkAccepted(reply: JsonReply, fallback?: string): void {
  if (!reply.response.ok) throw refusal(reply, fallback);
}

export function refusal({ response, body, invalidJson }: JsonReply, fallback?: string): Error {
  return new Error(authResponseErrorText(response.status, body, invalidJson, fallback));
}
