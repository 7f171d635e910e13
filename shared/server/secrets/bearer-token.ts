/** Takes the same time wherever two texts of equal length differ. The length is not hidden. */
export function timingSafeStringEqual(
  presented: string | null | undefined,
  expected: string,
): boolean {
  const utf8 = new TextEncoder();
  const [given, wanted] = [utf8.encode(presented ?? ""), utf8.encode(expected)];
  if (given.length !== wanted.length) return false;
  return wanted.reduce((differs, byte, index) => differs | (byte ^ (given[index] ?? 0)), 0) === 0;
}

export function hasValidBearerToken(
  authorization: string | null | undefined,
  expected: string,
): boolean {
  // An empty token would equal that of every request without the header.
  if (!expected || !authorization?.startsWith("Bearer ")) return false;
  return timingSafeStringEqual(authorization.slice("Bearer ".length), expected);
}
