import { t } from "#i18n/t.ts";
import type { UnsentAttachment, UnsentSend } from "./unsent-send.ts";

/** By the id of each file that can't go along. */
export type Reasons = ReadonlyMap<string, string>;

/** The message without these files. Its person decides whether it goes so. */
export function leaveOut(entry: UnsentSend, reasons: Reasons): UnsentSend {
  if (reasons.size === 0) return entry;
  const { attachments } = entry.payload;
  const missing = [
    ...(entry.missing ?? []),
    ...attachments.flatMap(({ id }) => reasons.get(id) ?? []),
  ];
  const kept = attachments
    .map((file, index) => ({ ...file, place: file.place ?? index }))
    .filter(({ id }) => !reasons.has(id));
  const payload = { ...entry.payload, attachments: kept };
  return { ...entry, payload, state: "failed", missing, error: missing.join(", ") };
}

/** The reasons when these files were stored or in memory, and aren't there any more. */
export const lostFiles = (files: readonly UnsentAttachment[]): Reasons =>
  new Map(files.map(({ id, name }) => [id, t("{name} (no longer available)", { name })]));
