/*
 * Finds the session token in a reply: a header goes before a cookie, and both go before the JSON
 * body, which is read only when neither has a value.
 */
import { asRecord } from "#shared/net/as-record.ts";

/**
 * The name has to follow the start or a comma, which keeps `not-better-auth.session_token` from
 * matching.
 */
const sessionCookie = /(?:^|,\s*)(?:__Secure-)?better-auth\.session_token=([^;,]*)/;

/** The session token that a reply about a sign-in carries, or "". */
export function tokenFromAuthResponse(response: Response, body?: unknown): string {
  const encoded =
    response.headers.get("set-auth-token") ||
    sessionCookie.exec(response.headers.get("set-cookie") ?? "")?.[1];
  return encoded ? decode(encoded) : tokenInBody(body);
}

function decode(text: string) {
  try {
    return decodeURIComponent(text);
  } catch {
    return "";
  }
}

function tokenInBody(body: unknown) {
  const { token, session } = asRecord(body);
  if (typeof token === "string" && token) return token;
  const { token: nested } = asRecord(session);
  return typeof nested === "string" ? nested : "";
}
