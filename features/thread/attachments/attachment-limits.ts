/*
 * Decides whether a file may join a message, by count and by size, and words the notice about
 * those left out. The checks answer with an English reason, or undefined when the file may pass.
 * `describeSkipped` later recognises a reason by its exact text, so whoever makes a `SkippedFile`
 * must use these constants.
 */
import type { UnsentAttachment } from "#client/outbox/unsent-send.ts";
import { ATTACHMENT_MAX_COUNT, attachmentSizeLabel } from "#contract/messages/attachments.ts";
import { t } from "#i18n/t.ts";

export interface SkippedFile {
  name: string;
  /** In English. The notice translates it. */
  reason: string;
}

/** What came of a pick or a drop, both in the order of its files. */
export interface PickedFiles {
  attachments: UnsentAttachment[];
  skipped: SkippedFile[];
}

export const COUNT_REASON = `max ${ATTACHMENT_MAX_COUNT} attachments`;
export const DENIED_REASON = "permission denied";
export const EMPTY_REASON = "empty file";

export const attachmentCountSkipReason = (count: number): string | undefined =>
  count >= ATTACHMENT_MAX_COUNT ? COUNT_REASON : undefined;

/**
 * An unknown size counts as 0 and passes, so the caller has to check again once the content is
 * read. A size equal to the limit passes too.
 */
export const attachmentSizeSkipReason = (
  size: number | undefined,
  maxBytes: number,
): string | undefined =>
  (size ?? 0) > maxBytes ? `over ${attachmentSizeLabel(maxBytes)}` : undefined;

/** The refused camera goes by this name. */
export const CAMERA = "camera";

export function describeSkipped({ name: given, reason }: SkippedFile): string {
  const name = given === CAMERA && reason === DENIED_REASON ? t("Camera") : given;
  if (reason === COUNT_REASON) {
    return t("{name} (max {count} attachments)", { name, count: ATTACHMENT_MAX_COUNT });
  }
  if (reason === EMPTY_REASON) return t("{name} (empty file)", { name });
  if (reason === DENIED_REASON) return t("{name} (permission denied)", { name });
  // Whatever is left is taken for a size reason: "over 10 MiB" gives the limit "10 MiB". A new
  // kind of reason needs its own branch above.
  return t("{name} (over {limit})", { name, limit: reason.replace("over ", "") });
}

export const skippedNotice = (skipped: readonly SkippedFile[]): string | null =>
  skipped.length === 0
    ? null
    : t("Skipped {items}", { items: skipped.map(describeSkipped).join(", ") });
