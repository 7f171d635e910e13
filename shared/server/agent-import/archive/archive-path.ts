import { tooLarge, unreadable } from "./limits.ts";

/** File systems allow no more. Thousands of far longer names would exhaust memory and time. */
const MAX_PATH_LENGTH = 4096;

/** Nothing for a folder or an empty name. Throws for a path that could lead out of the archive. */
export function safeArchivePath(path: string): string | undefined {
  if (path.length > MAX_PATH_LENGTH) throw tooLarge();
  if (/[\0\\]|^\/|^[a-z]:/i.test(path)) throw unreadable();
  const segments = path.split("/").filter((segment) => segment !== "" && segment !== ".");
  if (segments.includes("..")) throw unreadable();
  return path.endsWith("/") || segments.length === 0 ? undefined : segments.join("/");
}

export function isNestedArchive(path: string): boolean {
  return /\.(?:zip|tar|tgz|gz|bz2|xz|7z|rar)$/i.test(path);
}
