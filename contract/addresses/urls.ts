/** The URL that the text is on its own, or nothing. */
export function absoluteUrl(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}

/** Whether it has no user, password, query or fragment. */
export function isBareUrl({ username, password, search, hash }: URL): boolean {
  return username + password + search + hash === "";
}
