const schemes = new Set(["http:", "https:", "mailto:", "tel:"]);

/**
 * Addresses come from bots and other people. In a browser one that begins with "javascript:" would
 * run inside the app, so everything that opens one asks here first.
 */
export function isOpenable(address: string): boolean {
  try {
    return schemes.has(new URL(address).protocol);
  } catch {
    return false;
  }
}

/** For an address that can only mean a web page, such as one to sign in at. Throws for others. */
export function requireWebAddress(address: string): string {
  if (isOpenable(address) && /^https?:$/.test(new URL(address).protocol)) return address;
  // Without a message, so that the user reads the translated text of the action that failed.
  throw new Error("", { cause: "The address is not a web address" });
}

/** A browser opens a new page only within seconds after a press. */
export class PageBlockedError extends Error {}
