import { getDomain } from "tldts-icann";

/**
 * The site's own domain. What stands before it, and the port, may hold a secret that a bot was talked
 * into writing there: the site would read it without a tap.
 */
export function iconOrigin(address: string): string | undefined {
  const domain = getDomain(address);
  return domain === null ? undefined : `${new URL(address).protocol}//${domain}`;
}
