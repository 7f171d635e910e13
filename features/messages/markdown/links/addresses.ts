import { isOpenable } from "#shared/net/openable.ts";

/** The address, trimmed, when the app may open it. */
export function sanitizeMarkdownUrl(address: string, allowRelative = false): string | undefined {
  const trimmed = address.trim();
  if (hasScheme(trimmed)) return isOpenable(trimmed) ? trimmed : undefined;
  return allowRelative && /^(\/|\.\.?\/|#)/.test(trimmed) ? trimmed : undefined;
}

export function sanitizeMarkdownImageUrl(address: string): string | undefined {
  const accepted = sanitizeMarkdownUrl(address);
  return accepted && /^https?:/i.test(accepted) ? accepted : undefined;
}

const hasScheme = (address: string) => /^[a-z][a-z\d+.-]*:/i.test(address);

export function parseUrl(address: string, base?: string): URL | undefined {
  try {
    return new URL(address, base);
  } catch {
    return undefined;
  }
}

export function webUrl(address: string): URL | undefined {
  const url = parseUrl(address.trim());
  return url && isWeb(url) ? url : undefined;
}

const isWeb = ({ protocol }: URL) => protocol === "http:" || protocol === "https:";

/** Only the user's own server is opened without a question, and what isn't a page at all. */
export function markdownLinkRequiresConfirmation(
  address: string,
  appOrigin: string | null,
): boolean {
  const trimmed = address.trim();
  if (trimmed === "") return false;
  const app = appOrigin ? parseUrl(appOrigin) : undefined;
  // Against a base, "https:other.example" would be a path. It is opened without one.
  const base = hasScheme(trimmed) ? undefined : (app?.origin ?? "https://relative.invalid");
  const target = parseUrl(trimmed, base);
  if (!target || !isWeb(target)) return false;
  const isRelative = !hasScheme(trimmed) && !trimmed.startsWith("//");
  return !isRelative && target.origin !== app?.origin;
}
