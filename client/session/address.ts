import { isPrivateNetworkHost } from "#contract/addresses/hosts.ts";
import { t } from "#i18n/t.ts";
import { pageOrigin } from "#platform/runtime/page-origin.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { cancelResponseBody, readBoundedJsonResponse } from "#shared/net/bounded-response.ts";
import { requestDeadline, withAbort } from "#shared/net/cancellation.ts";

export type AddressResult = { ok: true; url: string } | { ok: false; error: string };

export const API_BASE_STORAGE_KEY = "velmorix.api_base";
/** A phone's build has to name its server; a page talks to the one that sent it. */
export const DEFAULT_API = process.env.EXPO_PUBLIC_SERVER || pageOrigin || "";
export const LOCAL_API = "http://127.0.0.1:3100";
export const API_PROBE_TIMEOUT_MS = 8000;
export const MAX_API_PROBE_RESPONSE_BYTES = 65_536;

const refuse = (error: string): AddressResult => ({ ok: false, error });

function parse(address: string): URL | null {
  try {
    return new URL(address);
  } catch {
    return null;
  }
}

const isOpenHttp = ({ protocol, hostname }: URL) =>
  protocol === "http:" && !isPrivateNetworkHost(hostname);

/** Keeps only the scheme, the host and a port of its own. */
export function normalizeApiBase(typed: string): AddressResult {
  const text = typed.trim();
  if (!text) return refuse(t("Enter a server URL"));
  const url = parse(/^[a-z][a-z\d+.-]*:\/\//i.test(text) ? text : `https://${text}`);
  // Chromium writes a space in a host as "%20", where others find no address at all.
  if (!url || url.hostname.includes("%")) return refuse(t("That doesn’t look like a URL"));
  if (url.protocol !== "https:" && url.protocol !== "http:") {
    return refuse(t("Use an http or https URL"));
  }
  if (!url.hostname) return refuse(t("That URL is missing a host"));
  if (isOpenHttp(url)) return refuse("Public servers need https://");
  return { ok: true, url: `${url.protocol}//${url.host}` };
}

export function defaultApiBase(): string {
  const result = normalizeApiBase(DEFAULT_API);
  return result.ok ? result.url : LOCAL_API;
}

/** The server of the last launch, unless its address is missing or no longer allowed. */
export function storedApiBase(stored: string | null): string {
  const custom = stored ? normalizeApiBase(stored) : undefined;
  return custom?.ok ? custom.url : defaultApiBase();
}

export function displayApiHost(address: string): string {
  return parse(address)?.host ?? address;
}

export function usesCustomApiBase(address: string, standard = defaultApiBase()): boolean {
  return address !== standard;
}

/** Browsers keep passwords by page: here they would fill in the one for the page's own server. */
export const isForeignToPage = (address: string): boolean =>
  pageOrigin !== undefined && usesCustomApiBase(address);

export function apiBaseWarning(address: string): string | null {
  const url = parse(address);
  if (!url || !isOpenHttp(url)) return null;
  return t("Public servers need https://. HTTP only works on your local network.");
}

/**
 * Asks whether one of our servers answers there, and gives the address that did. A session would not
 * get past a redirect to another host, and a redirect can turn the question into another one.
 */
export async function probeApiBase(
  typed: string,
  fetcher: typeof fetch = fetch,
): Promise<AddressResult> {
  const address = normalizeApiBase(typed);
  if (!address.ok) return address;
  const { signal, dispose } = requestDeadline(API_PROBE_TIMEOUT_MS, "Request timed out");
  const ask = (url: string) => {
    const request = fetcher(`${url}/rpc/health`, {
      method: "POST",
      headers: { "content-type": "application/json", origin: "tovela://" },
      body: JSON.stringify({ json: {} }),
      credentials: "omit",
      signal,
    });
    return withAbort(request, signal, "Request timed out");
  };
  try {
    let response = await ask(address.url);
    const url = answeringAddress(address.url, response);
    if (url !== undefined && url !== address.url) {
      cancelResponseBody(response);
      response = await ask(url);
    }
    return (await isHealthy(response, signal)) && url !== undefined
      ? { ok: true, url }
      : refuse(t("That URL did not look like a Velmorix server"));
  } catch {
    return refuse(t("Could not reach that server"));
  } finally {
    dispose();
  }
}

/** None where a secure address has led to one where others can listen. */
function answeringAddress(asked: string, response: Response): string | undefined {
  const answered = normalizeApiBase(response.url || asked);
  if (!answered.ok) return undefined;
  return asked.startsWith("https:") && answered.url.startsWith("http:") ? undefined : answered.url;
}

async function isHealthy(response: Response, signal: AbortSignal): Promise<boolean> {
  if (!response.ok) {
    cancelResponseBody(response);
    return false;
  }
  const body = await readBoundedJsonResponse(response, MAX_API_PROBE_RESPONSE_BYTES, signal).catch(
    (error: unknown) => {
      if (error instanceof SyntaxError) return {};
      throw error;
    },
  );
  const { error, json } = asRecord(body);
  const hasFailed = Boolean(error);
  return !hasFailed && asRecord(json)["ok"] === true;
}
