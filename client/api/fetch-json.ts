import { t } from "#i18n/t.ts";
import { readBoundedJsonResponse } from "#shared/net/bounded-response.ts";
import { requestDeadline, withAbort } from "#shared/net/cancellation.ts";
import { errorText } from "../errors/error-text.ts";

export const REQUEST_TIMEOUT_MS = 8000;
export const MAX_MOBILE_AUTH_RESPONSE_BYTES = 262_144;

export interface JsonReply {
  response: Response;
  body: unknown;
  invalidJson?: true;
}

/** Whoever gave the request up has said why; every other failure gets a text for people. */
export function requestError(failure: unknown, signal: AbortSignal): unknown {
  if (signal.aborted) return signal.reason ?? failure;
  return new Error(errorText(failure), { cause: failure });
}

/**
 * For the requests about accounts, which are no procedures. With `bodyWhenNotJson`, even as null,
 * a reply that is no JSON is left to the caller instead of failing.
 */
export async function fetchMobileJson(
  url: string,
  init: RequestInit,
  ...bodyWhenNotJson: [] | [unknown]
): Promise<JsonReply> {
  const timedOut = t("Request timed out");
  const { signal, dispose } = requestDeadline(REQUEST_TIMEOUT_MS, timedOut);
  try {
    const request = fetch(url, { ...init, credentials: "omit", signal });
    const response = await withAbort(request, signal, timedOut);
    try {
      const body = await readBoundedJsonResponse(response, MAX_MOBILE_AUTH_RESPONSE_BYTES, signal);
      return { response, body };
    } catch (error) {
      if (!(error instanceof SyntaxError) || bodyWhenNotJson.length === 0) throw error;
      return { response, body: bodyWhenNotJson[0], invalidJson: true };
    }
  } catch (error) {
    throw requestError(error, signal);
  } finally {
    dispose();
  }
}
