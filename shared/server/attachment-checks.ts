/*
 * Checks attachments by type, size and encoding, and reads the upload limit from the environment.
 * Content that fails throws AttachmentValidationError, while a bad setting throws a plain Error.
 */
import {
  ATTACHMENT_MAX_BYTES,
  attachmentSizeLabel,
  isAllowedAttachmentMimeType,
} from "#contract/messages/attachments.ts";
import { base64ToBytes } from "../net/base64.ts";

export class AttachmentValidationError extends Error {
  override name = "AttachmentValidationError";
}

export function validateAttachmentMimeType(mimeType: string): void {
  if (isAllowedAttachmentMimeType(mimeType)) return;
  throw new AttachmentValidationError(`Unsupported attachment type: ${mimeType}`);
}

export function decodeAttachmentBase64(
  base64: string,
  limit: number = ATTACHMENT_MAX_BYTES,
): Uint8Array {
  const tooLarge = `Attachment exceeds the ${attachmentSizeLabel(limit)} limit`;
  const text = base64.trim();
  if (text === "") throw new AttachmentValidationError("Attachment content is empty");
  // Refuses oversized text before memory is spent on decoding it. The bound is rounded up to whole
  // groups: a limit of 4 bytes lets 8 characters through, which may hold 6 bytes, so the decoded
  // length is checked again below.
  if (text.length > Math.ceil(limit / 3) * 4) throw new AttachmentValidationError(tooLarge);
  if (text.length % 4 !== 0 || !/^[A-Za-z0-9+/]+={0,2}$/.test(text)) {
    throw new AttachmentValidationError("Attachment content is not valid base64");
  }
  const bytes = base64ToBytes(text);
  if (bytes.length > limit) throw new AttachmentValidationError(tooLarge);
  return bytes;
}

const MIB = 1_048_576;
/** Twice the bytes still have to be a safe integer. */
const maxUploadSizeMib = Math.floor(Number.MAX_SAFE_INTEGER / (2 * MIB));

/** The largest upload in bytes, as the server's operator has set it. */
export function uploadSizeFromEnv(env: Readonly<Record<string, string | undefined>>): number {
  const setting = env["MAX_UPLOAD_SIZE_MB"]?.trim();
  if (!setting) return ATTACHMENT_MAX_BYTES;
  const size = Number(setting);
  // The pattern refuses forms that Number accepts, such as "1e3" or "0x10". The largest size that
  // passes is 4294967295 MiB.
  if (/^\d+$/.test(setting) && size >= 1 && size <= maxUploadSizeMib) return size * MIB;
  throw new Error(
    "MAX_UPLOAD_SIZE_MB must be a positive integer number of MiB within the safe byte range",
  );
}
