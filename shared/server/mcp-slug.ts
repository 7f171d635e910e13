const MAX_SLUG_LENGTH = 64;

/** A tool server's identifier. A name without Latin letters or digits gets one from the time. */
export function deriveMcpSlug(name: string): string {
  const slug = name
    .toLowerCase()
    .replace(/[^a-z0-9_-]+/g, "-")
    .replace(/^[_-]+|(?<!-)-+$/g, "");
  return slug.slice(0, MAX_SLUG_LENGTH) || `mcp-${Date.now()}`;
}
