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
