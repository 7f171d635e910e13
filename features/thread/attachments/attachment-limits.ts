import type { UnsentAttachment } from "#client/outbox/unsent-send.ts";
import { ATTACHMENT_MAX_COUNT, attachmentSizeLabel } from "#contract/messages/attachments.ts";
import { t } from "#i18n/t.ts";

export interface AttachmentLimits {
  /** How many files the message has already. */
  count: number;
  maxBytes: number;
}

export interface SkippedFile {
  name: string;
  reason: "count" | "size" | "empty" | "denied";
}

/** What came of a pick or a drop, both in the order of its files. */
export interface PickedFiles {
  attachments: UnsentAttachment[];
  skipped: SkippedFile[];
}

export function attachmentSkipReason(
  size: number | undefined,
  { count, maxBytes }: AttachmentLimits,
) {
  if (count >= ATTACHMENT_MAX_COUNT) return "count";
  return (size ?? 0) > maxBytes ? "size" : undefined;
}

export function skippedNotice(skipped: readonly SkippedFile[], maxBytes: number): string | null {
  const limit = attachmentSizeLabel(maxBytes);
  const describe = ({ name, reason }: SkippedFile) =>
    ({
      count: t("{name} (max {count} attachments)", { name, count: ATTACHMENT_MAX_COUNT }),
      size: t("{name} (over {limit})", { name, limit }),
      empty: t("{name} (empty file)", { name }),
      denied: t("{name} (permission denied)", { name }),
    })[reason];
  if (skipped.length === 0) return null;
  return t("Skipped {items}", { items: skipped.map(describe).join(", ") });
}
