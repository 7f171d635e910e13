import { serverNow } from "#client/api/server-clock.ts";
import { isLocalhostOrLoopbackIp, isPrivateNetworkHost } from "#contract/addresses/hosts.ts";
import { screenCapabilityExpiresAt } from "#shared/computer/screen-readiness.ts";

/* A screen's address holds the capability to see or drive it: keep it out of errors and logs. */

export const SCREEN_URL_RENEW_MS = 3_000_000;
/** With `SCREEN_URL_RENEW_MS`, an address is renewed from ten minutes before it expires. */
export const SCREEN_URL_RENEW_LEAD_MS = 3_600_000;
export const SCREEN_SOURCE_SWAP_WINDOW_MS = 900_000;

export function parseUrl(text: string | null | undefined): URL | null {
  try {
    return text ? new URL(text) : null;
  } catch {
    return null;
  }
}

const fragmentOf = ({ hash }: URL) => new URLSearchParams(hash.slice(1));

/** The address to load, or null for one that would travel the internet unencrypted. */
export function embeddableScreenUrl(url: string | null, apiBase: string): string | null {
  const [screen, server] = [parseUrl(url), parseUrl(apiBase)];
  if (!screen || !server) return null;
  // A server that says "localhost" means its own machine, not the phone.
  if (isLocalhostOrLoopbackIp(screen.hostname) && !isLocalhostOrLoopbackIp(server.hostname)) {
    screen.hostname = server.hostname;
  }
  const isPrivate = screen.protocol === "http:" && isPrivateNetworkHost(screen.hostname);
  return screen.protocol === "https:" || isPrivate ? screen.href : null;
}

/** The page names `connection` in its reports, which ties them to this very address. */
export function withScreenConnection(url: string, connection: number, lease: string | null) {
  const screen = parseUrl(url);
  if (!screen) return url;
  const fragment = fragmentOf(screen);
  fragment.set("tovelaConnection", String(connection));
  fragment.set("tovelaLease", lease ?? "view");
  screen.hash = fragment.toString();
  return screen.href;
}

export function screenConnectionId(url: string | null): string | null {
  const screen = parseUrl(url);
  return screen && fragmentOf(screen).get("tovelaConnection");
}

/** Equal for two addresses that show the same stream, whatever their capabilities. */
export function screenStreamKey(url: string): string {
  const screen = parseUrl(url);
  if (!screen) return url;
  const { origin, pathname, searchParams } = screen;
  const lease = fragmentOf(screen).get("tovelaLease") ?? "";
  const [, kind, rest = ""] =
    /^(\/novnc\/session\/(?:view|control))\/[^/]+(\/.*)?$/.exec(pathname) ?? [];
  if (kind) return `${origin}${kind}${rest}${lease}`;
  const viewOnly = searchParams.get("view_only");
  return `${origin}${pathname}${viewOnly === null ? "" : `?view_only=${viewOnly}`}${lease}`;
}

/** The moment from which `SCREEN_URL_RENEW_MS` is counted. */
export function screenRenewReadAt(url: string | null, fallback: number): number {
  const expiry = url ? screenCapabilityExpiresAt(url) : null;
  return expiry === null ? fallback : expiry - SCREEN_URL_RENEW_LEAD_MS;
}

/** A renewed address of the same stream reloads the page only shortly before the old one expires. */
export function retainScreenSource(current: string, next: string, now = serverNow()): string {
  if (screenStreamKey(current) !== screenStreamKey(next)) return next;
  const expiry = screenCapabilityExpiresAt(current);
  const nextExpiry = screenCapabilityExpiresAt(next);
  if (expiry === null || nextExpiry === null || nextExpiry <= expiry) return current;
  return expiry - now <= SCREEN_SOURCE_SWAP_WINDOW_MS ? next : current;
}

export function nextLoadedScreenUrl(
  loaded: string | null,
  next: string | null,
  isShowing: boolean,
  now = serverNow(),
): string | null {
  if (!isShowing || !next) return null;
  return loaded ? retainScreenSource(loaded, next, now) : next;
}

/** Such a page comes through the server, and reports its state. */
export const isProxiedScreenPage = (url: string): boolean =>
  parseUrl(url)?.pathname.startsWith("/novnc/session/") ?? false;
