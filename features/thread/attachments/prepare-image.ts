/*
 * Makes a picked photo small enough to send by limiting its longer edge, and hands back a file
 * with a matching name and type. PNG stays PNG, and other scaled photos become JPEG.
 */
import {
  ATTACHMENT_IMAGE_MAX_EDGE,
  ATTACHMENT_IMAGE_QUALITY,
} from "#contract/messages/attachments.ts";
import type { ChosenFile, ChosenPhoto } from "#platform/pickers/pickers.ts";
import { scaleImage } from "#platform/pickers/scale-image.ts";
import { inferAttachmentMimeType } from "#shared/composer/attachments.ts";

/**
 * Only the last extension goes: "a.b.heic" becomes "a.b.jpg". A name with nothing before its
 * extension becomes "photo".
 */
const compressedImageName = (name: string, extension: string) =>
  (name.replace(/\.[^./\\]+$/, "") || "photo") + extension;

/** Scales a large photo down. When anything fails, the photo goes as it was picked. */
export async function prepareImage(photo: ChosenPhoto): Promise<ChosenFile> {
  const name = photo.name ?? "";
  const type = inferAttachmentMimeType(name, photo.mimeType);
  if (type === "image/gif" || type === "image/webp") return photo; // they may be animated
  try {
    const { width, height } = await photo.pixels();
    const factor = ATTACHMENT_IMAGE_MAX_EDGE / Math.max(width, height);
    // Written as a negation so that a missing or NaN dimension also returns the original, as does
    // a photo that already fits.
    if (!(width > 0 && height > 0 && factor < 1)) return photo;
    // A very narrow photo could round to 0: with an edge of 1600, 8000 × 2 gives 0.4, which is
    // raised to 1.
    const scaled = (length: number) => Math.max(1, Math.round(length * factor));
    const size = { width: scaled(width), height: scaled(height) };
    const mimeType = type === "image/png" ? type : "image/jpeg";
    return {
      ...(await scaleImage(photo.uri, size, mimeType, ATTACHMENT_IMAGE_QUALITY)),
      name: compressedImageName(name, type === "image/png" ? ".png" : ".jpg"),
      mimeType,
    };
  } catch {
    return photo;
  }
}
