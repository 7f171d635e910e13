/**
 * Sets the limits and media types for attachments and answers whether a message or a file fits
 * them. The lists build on one another: audio types go into the file types, and these with the
 * image types into the allowed ones, so a type added to a lower list is allowed as well.
 */
const MIB = 1024 * 1024;

/** The limit of one attachment when the server gives none. */
export const ATTACHMENT_MAX_BYTES = 10 * MIB;
/**
 * Base64 writes each group of three bytes, even a partial last one, as four characters: 10,485,760
 * bytes make 3,495,254 groups and 13,981,016 characters.
 */
export const ATTACHMENT_MAX_BASE64_LENGTH = Math.ceil(ATTACHMENT_MAX_BYTES / 3) * 4;
export const ATTACHMENT_MAX_COUNT = 4;
/** Photos are scaled to this edge, in pixels, before they are sent. */
export const ATTACHMENT_IMAGE_MAX_EDGE = 1600;
export const ATTACHMENT_IMAGE_QUALITY = 0.7;

export const ATTACHMENT_IMAGE_MIME_TYPES = [
  "image/jpeg",
  "image/png",
  "image/webp",
  "image/gif",
] as const;

export const ATTACHMENT_AUDIO_MIME_TYPES = [
  "audio/mpeg",
  "audio/wav",
  "audio/ogg",
  "audio/mp4",
] as const;

export const ATTACHMENT_FILE_MIME_TYPES = [
  ...ATTACHMENT_AUDIO_MIME_TYPES,
  "application/octet-stream",
  "video/mp4",
  "application/pdf",
  "text/plain",
  "text/markdown",
  "text/csv",
  "text/html",
  "application/json",
  "application/zip",
] as const;

export const ATTACHMENT_ALLOWED_MIME_TYPES = [
  ...ATTACHMENT_IMAGE_MIME_TYPES,
  ...ATTACHMENT_FILE_MIME_TYPES,
] as const;

/**
 * The parameter is a plain string list because `includes` on the constant tuples would take only
 * their own literals. The match is exact, so capitals or a charset parameter make it fail.
 */
function isOneOf(values: readonly string[], mimeType: string): boolean {
  return values.includes(mimeType);
}

export function isAttachmentImageMimeType(mimeType: string): boolean {
  return isOneOf(ATTACHMENT_IMAGE_MIME_TYPES, mimeType);
}

export function isAttachmentAudioMimeType(mimeType: string): boolean {
  return isOneOf(ATTACHMENT_AUDIO_MIME_TYPES, mimeType);
}

export function isAllowedAttachmentMimeType(mimeType: string): boolean {
  return isOneOf(ATTACHMENT_ALLOWED_MIME_TYPES, mimeType);
}

/** A message needs text or an attachment. */
export function validateThreadsSendInput(input: {
  text?: string | undefined;
  artifactIds?: readonly string[] | undefined;
}): boolean {
  return (input.text ?? "").trim() !== "" || (input.artifactIds ?? []).length > 0;
}

export function attachmentMaxBytes(
  config?: { maxUploadSizeBytes?: number | null | undefined } | null,
): number {
  // `??` keeps a limit of 0, which `||` would replace with the built-in one.
  return config?.maxUploadSizeBytes ?? ATTACHMENT_MAX_BYTES;
}

export function attachmentSizeLabel(bytes: number): string {
  return `${bytes / MIB} MiB`;
}
