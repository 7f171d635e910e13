import { parseUrl, webUrl } from "./addresses.ts";

/** A link written as its bare address reads as host and path, shortened; any other as written. */
export function linkLabel(text: string, address: string): string {
  const url = webUrl(address);
  const written = comparable(text);
  const isBare = written === comparable(address) || written === comparable(decodedUrl(address));
  if (!url || !isBare) return text;
  const host = url.host.replace(/^www\./i, "");
  const path = decodedUrl(url.pathname.replace(/(?<!\/)\/+$/, "")).replace(/[\p{Cc}\p{Cf}]/gu, "");
  return host + shortened(path, Math.max(40 - host.length, 12));
}

const comparable = (address: string) =>
  address
    .trim()
    .replace(/^https?:\/\//i, "")
    .replace(/\/$/, "")
    .toLowerCase();

function decodedUrl(address: string): string {
  try {
    return decodeURI(address);
  } catch {
    return address;
  }
}

function shortened(path: string, budget: number): string {
  if (path.length <= budget) return path;
  const cut = path.slice(0, budget - 1);
  return `${cut.replace(/[\uD800-\uDBFF]$/, "")}…`;
}

/** Where the address leads, for people: the host, or all of it when it has none. */
export const linkHost = (address: string): string => parseUrl(address)?.host || address;

export const linkFaviconOrigin = (address: string): string | undefined => webUrl(address)?.origin;

/** The address in three parts, so that the host can stand out. */
export function markdownLinkDisplayParts(
  address: string,
): { before: string; host: string; after: string } | undefined {
  const url = webUrl(address);
  if (!url) return undefined;
  const { protocol, username, password, host, href } = url;
  const login = username || password ? `${username}${password && `:${password}`}@` : "";
  const before = `${protocol}//${login}`;
  return { before, host, after: href.slice(before.length + host.length) };
}
