import { SCREEN_PAGE_STATES, type ScreenPageState } from "#shared/computer/screen-reconnect.ts";
import { cancelResponseBody } from "#shared/net/bounded-response.ts";
import { parseJsonObject } from "#shared/text/json-object.ts";
import { parseUrl } from "./screen-url.ts";

/** Which address a page has connected to, and what it lets the person do. */
export interface ScreenPageReport {
  id: string;
  mode: "view" | "control";
}

/** Null for any text but exactly a page's state, alone or with its connection and mode. */
export function screenPageMessage(
  text: string,
): { state: ScreenPageState; report?: ScreenPageReport } | null {
  const message = parseJsonObject(text) ?? {};
  const { tovelaScreen, connectionId: id, mode } = message;
  const state = SCREEN_PAGE_STATES.find((known) => known === tovelaScreen);
  if (!state) return null;
  const keys = Object.keys(message).length;
  if (keys === 1) return { state };
  if (keys !== 3 || typeof id !== "string" || id.length < 1 || id.length > 100) return null;
  return mode === "view" || mode === "control" ? { state, report: { id, mode } } : null;
}

export const screenPageState = (text: string): ScreenPageState | null =>
  screenPageMessage(text)?.state ?? null;

export function fromScreenPage(sender: string | null | undefined, pageUrl: string): boolean {
  const origin = parseUrl(sender)?.origin;
  return origin !== undefined && origin !== "null" && origin === parseUrl(pageUrl)?.origin;
}

const withoutFragment = (url: string) => url.split("#", 1)[0];

/** The page's HTTP status, 0 for a redirect, or null when no answer came. */
export async function screenPageStatus(
  url: string,
  request: typeof fetch = fetch,
  signal?: AbortSignal,
): Promise<number | null> {
  try {
    const response = await request(url, {
      cache: "no-store",
      credentials: "omit",
      redirect: "manual",
      signal,
    });
    cancelResponseBody(response);
    // The address of a response has no fragment.
    const hasMoved =
      Boolean(response.url) && withoutFragment(response.url) !== withoutFragment(url);
    const isRedirect = hasMoved || response.redirected || response.type === "opaqueredirect";
    return isRedirect ? 0 : response.status;
  } catch {
    return null;
  }
}
