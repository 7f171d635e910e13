import { attachmentExtensionForMimeType } from "#shared/composer/attachments.ts";

const NAMELESS = "attachment";
const MAX_BASE_LENGTH = 80;

export const artifactCacheFileName = (artifactId: string, mimeType: string): string =>
  (artifactId.replace(/[^\w-]/g, "_") || NAMELESS) + attachmentExtensionForMimeType(mimeType);

/** The name under which another program gets a file. It is never a path, nor "." or "..". */
export function artifactShareFileName(name: string, mimeType: string): string {
  const extension = attachmentExtensionForMimeType(mimeType, name);
  const trimmed = name.trim();
  const hasExtension = extension !== "" && trimmed.toLowerCase().endsWith(extension.toLowerCase());
  const base = (hasExtension ? trimmed.slice(0, -extension.length) : trimmed)
    .replace(/[^\p{L}\p{M}\p{N}._-]+/gu, "_")
    .replace(/^[._]+|_+$/g, "")
    .slice(0, MAX_BASE_LENGTH)
    .replace(/[\uD800-\uDBFF]$/, "");
  return (/^[\p{M}_]*$/u.test(base) ? NAMELESS : base) + extension;
}
