import type { UnsentAttachment } from "#client/outbox/unsent-send.ts";
import { t } from "#i18n/t.ts";
import type { FileDrop } from "#platform/pickers/file-drop.ts";
import { type ChosenFile, type ChosenPhoto, pickers } from "#platform/pickers/pickers.ts";
import { inferAttachmentMimeType } from "#shared/composer/attachments.ts";
import { newClientId } from "#shared/composer/client-id.ts";
import {
  type AttachmentLimits,
  attachmentSkipReason,
  type PickedFiles,
  type SkippedFile,
} from "./attachment-limits.ts";
import { prepareImage } from "./prepare-image.ts";

export type AttachmentSource = (
  limits: AttachmentLimits,
  threadKey: string,
) => Promise<PickedFiles>;

type Outcome = UnsentAttachment | SkippedFile;

const nameOf = ({ name }: ChosenFile) => name || "file";

/** Takes one file after the other, each under the limits that those before it have left. */
async function takeEach<File>(
  files: readonly File[],
  { count, maxBytes }: AttachmentLimits,
  take: (file: File, limits: AttachmentLimits) => Promise<Outcome | undefined>,
): Promise<PickedFiles> {
  const picked: PickedFiles = { attachments: [], skipped: [] };
  for (const file of files) {
    const outcome = await take(file, { count: count + picked.attachments.length, maxBytes });
    if (!outcome) continue;
    if ("reason" in outcome) picked.skipped.push(outcome);
    else picked.attachments.push(outcome);
  }
  return picked;
}

/** Reads only a file that will be accepted: fifty large ones would not fit into memory. */
async function readFile(file: ChosenFile, limits: AttachmentLimits): Promise<Outcome> {
  const name = nameOf(file);
  const reason = attachmentSkipReason(file.size, limits);
  if (reason) return { name, reason };
  const contentBase64 = await file.readBase64();
  // The server refuses an empty file. Only the content tells, since a picker may not know the size.
  if (contentBase64 === "") return { name, reason: "empty" };
  const padding = /=*$/.exec(contentBase64.slice(-2))?.[0].length ?? 0;
  if ((contentBase64.length * 3) / 4 - padding > limits.maxBytes) return { name, reason: "size" };
  const mimeType = inferAttachmentMimeType(name, file.mimeType);
  return { id: newClientId(), name, mimeType, contentBase64 };
}

async function readPhoto(photo: ChosenPhoto, limits: AttachmentLimits): Promise<Outcome> {
  const name = photo.name || `photo-${photo.assetId ?? Date.now()}.jpg`;
  // Its size counts only after it is scaled.
  const reason = attachmentSkipReason(undefined, limits);
  if (reason) return { name, reason };
  const prepared = await prepareImage({ ...photo, name });
  const outcome = await readFile(prepared, limits);
  return "reason" in outcome ? outcome : { ...outcome, previewUri: prepared.uri };
}

export const pickFromLibrary: AttachmentSource = async (limits, threadKey) =>
  takeEach(await pickers.photos(threadKey), limits, readPhoto);

/** Nothing when no picker was open for this chat when the app ended. */
export async function interruptedPick(threadKey: string): Promise<AttachmentSource | undefined> {
  const photos = await pickers.interrupted(threadKey);
  return photos.length > 0 ? (limits) => takeEach(photos, limits, readPhoto) : undefined;
}

export const takePhoto: AttachmentSource = async (limits, threadKey) => {
  const photos = await pickers.camera(threadKey);
  if (photos !== "denied") return takeEach(photos, limits, readPhoto);
  return { attachments: [], skipped: [{ name: t("Camera"), reason: "denied" }] };
};

export const pickDocuments: AttachmentSource = async (limits) =>
  takeEach(await pickers.documents(), limits, readFile);

async function readDropped(file: ChosenFile, limits: AttachmentLimits) {
  const denied: SkippedFile = { name: nameOf(file), reason: "denied" };
  const outcome = await readFile(file, limits).catch(() => denied);
  if ("reason" in outcome) return outcome;
  if (!file.uri) return undefined;
  const { mimeType, contentBase64 } = outcome;
  if (!mimeType.startsWith("image/")) return outcome;
  // The file itself is released after the drop.
  return { ...outcome, previewUri: `data:${mimeType};base64,${contentBase64}` };
}

export async function readDroppedFiles(drop: FileDrop, limits: AttachmentLimits) {
  const { attachments, skipped } = await takeEach(drop.files, limits, readDropped);
  const refused = drop.skipped.map((name): SkippedFile => ({ name, reason: "count" }));
  return { attachments, skipped: [...refused, ...skipped] };
}
