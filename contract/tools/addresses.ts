/** The URL that the text is on its own, or nothing. */
export function absoluteUrl(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}

/** The characters of an HTTP token, such as a header's name, as part of a pattern. */
export const TOKEN_CHARACTERS = "[A-Za-z0-9!#$%&'*+.^_`|~-]+";
export const HTTP_TOKEN = new RegExp(`^${TOKEN_CHARACTERS}$`);
