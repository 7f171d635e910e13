import type { UnsentAttachment } from "#client/outbox/unsent-send.ts";
import { createTaskQueue } from "#client/session/task-queue.ts";
import { ATTACHMENT_MAX_BYTES } from "#contract/messages/attachments.ts";
import type { FileDrop } from "#platform/pickers/file-drop.ts";
import { type ChosenFile, type ChosenPhoto, pickers } from "#platform/pickers/pickers.ts";
import { inferAttachmentMimeType } from "#shared/composer/attachments.ts";
import { newClientId } from "#shared/composer/client-id.ts";
import {
  attachmentCountSkipReason,
  attachmentSizeSkipReason,
  CAMERA,
  COUNT_REASON,
  DENIED_REASON,
  EMPTY_REASON,
  type PickedFiles,
  type SkippedFile,
} from "./attachment-limits.ts";
import { prepareImage } from "./prepare-image.ts";

export interface ChosenAttachment extends Pick<UnsentAttachment, "id" | "name"> {
  reading: Promise<UnsentAttachment | SkippedFile>;
}

/** What a chat wants of its pick. */
export interface ThreadPick {
  /** So that the photos are still for this chat when the app was ended behind the camera. */
  threadKey: string;
  /** How many files the message has now: others may have left while the picker was open. */
  countHeld: () => number;
  /** The files are known, and are being read. */
  onChosen: (files: readonly ChosenAttachment[]) => void;
}

/** Gets the number of files that the message has already, and how large each may be. */
export type AttachmentSource = (
  count?: number,
  maxBytes?: number,
  pick?: ThreadPick,
) => Promise<PickedFiles>;

type Outcome = Omit<UnsentAttachment, "id"> | SkippedFile;

const nameOf = ({ name }: ChosenFile) => name || "file";

/** Takes one file after the other, as long as the message has room. */
async function takeEach<File extends ChosenFile>(
  files: readonly File[],
  [count = 0, maxBytes = ATTACHMENT_MAX_BYTES, pick]: Parameters<AttachmentSource>,
  take: (file: File, maxBytes: number) => Promise<Outcome | undefined>,
): Promise<PickedFiles> {
  const held = pick?.countHeld() ?? count;
  const picked: PickedFiles = { attachments: [], skipped: [] };
  async function read(id: string, file: File) {
    const name = nameOf(file);
    const denied: SkippedFile = { name, reason: DENIED_REASON };
    const reason = attachmentCountSkipReason(held + picked.attachments.length);
    const outcome = reason ? { name, reason } : await take(file, maxBytes).catch(() => denied);
    if (!outcome) return denied;
    if ("reason" in outcome) {
      picked.skipped.push(outcome);
      return outcome;
    }
    const attachment = { id, ...outcome };
    picked.attachments.push(attachment);
    return attachment;
  }
  const inTurn = createTaskQueue();
  const chosen = files.map((file): ChosenAttachment => {
    const id = newClientId();
    return { id, name: nameOf(file), reading: inTurn(() => read(id, file)) };
  });
  pick?.onChosen(chosen);
  await Promise.all(chosen.map(({ reading }) => reading));
  return picked;
}

/** Reads only a file that will be accepted: fifty large ones would not fit into memory. */
async function readFile(file: ChosenFile, maxBytes: number): Promise<Outcome> {
  const name = nameOf(file);
  const reason = attachmentSizeSkipReason(file.size, maxBytes);
  if (reason) return { name, reason };
  const contentBase64 = await file.readBase64();
  // The server refuses an empty file. Only the content tells, since a picker may not know the size.
  if (contentBase64 === "") return { name, reason: EMPTY_REASON };
  const padding = /=*$/.exec(contentBase64.slice(-2))?.[0].length ?? 0;
  const tooLarge = attachmentSizeSkipReason((contentBase64.length * 3) / 4 - padding, maxBytes);
  if (tooLarge) return { name, reason: tooLarge };
  return { name, mimeType: inferAttachmentMimeType(name, file.mimeType), contentBase64 };
}

/** Its size counts only after it is scaled. */
async function readPhoto(photo: ChosenPhoto, maxBytes: number): Promise<Outcome> {
  const prepared = await prepareImage(photo);
  const outcome = await readFile(prepared, maxBytes);
  return "reason" in outcome ? outcome : { ...outcome, previewUri: prepared.uri };
}

function takePhotos(photos: readonly ChosenPhoto[], limits: Parameters<AttachmentSource>) {
  const named = photos.map((photo) => ({
    ...photo,
    name: photo.name || `photo-${photo.assetId ?? Date.now()}.jpg`,
  }));
  return takeEach(named, limits, readPhoto);
}

export const pickFromLibrary: AttachmentSource = async (...limits) =>
  takePhotos(await pickers.photos(limits[2]?.threadKey ?? ""), limits);

/** Nothing when no picker was open for this chat when the app ended. */
export async function interruptedPick(threadKey: string): Promise<AttachmentSource | undefined> {
  const photos = await pickers.interrupted(threadKey);
  return photos.length > 0 ? (...limits) => takePhotos(photos, limits) : undefined;
}

export const takePhoto: AttachmentSource = async (...limits) => {
  const photos = await pickers.camera(limits[2]?.threadKey ?? "");
  if (photos !== "denied") return takePhotos(photos, limits);
  return { attachments: [], skipped: [{ name: CAMERA, reason: DENIED_REASON }] };
};

export const pickDocuments: AttachmentSource = async (...limits) =>
  takeEach(await pickers.documents(), limits, readFile);

async function readDropped(file: ChosenFile, maxBytes: number) {
  const outcome = await readFile(file, maxBytes);
  if ("reason" in outcome) return outcome;
  if (!file.uri) return undefined;
  const { mimeType, contentBase64 } = outcome;
  if (!mimeType.startsWith("image/")) return outcome;
  // The file itself is released after the drop.
  return { ...outcome, previewUri: `data:${mimeType};base64,${contentBase64}` };
}

export async function readDroppedFiles(drop: FileDrop, ...limits: Parameters<AttachmentSource>) {
  const { attachments, skipped } = await takeEach(drop.files, limits, readDropped);
  const refused = drop.skipped.map((name): SkippedFile => ({ name, reason: COUNT_REASON }));
  return { attachments, skipped: [...refused, ...skipped] };
}
