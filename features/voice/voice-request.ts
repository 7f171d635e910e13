import type { ApiRequestContext } from "#client/api/request-context.ts";
import { errorText, voiceAccountErrorText } from "#client/errors/error-text.ts";

/** Sound goes to endpoints of its own, which are no procedures. */
export function postVoice(
  endpoint: "speak" | "transcribe" | "transcribe-managed",
  body: object,
  { apiBase, headers }: ApiRequestContext,
  signal: AbortSignal,
): Promise<Response> {
  return fetch(`${apiBase}/api/voice/${endpoint}`, {
    method: "POST",
    headers: { "content-type": "application/json", origin: "tovela://", ...headers },
    body: JSON.stringify(body),
    credentials: "omit",
    signal,
  });
}

/** The failure for the body of a refused request. */
export const voiceRefusal = (body: Readonly<Record<string, unknown>>, fallback: string) =>
  new Error(voiceAccountErrorText(body) ?? errorText(body["error"], fallback));
