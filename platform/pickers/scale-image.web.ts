import { blobFile } from "./blob-file.web.ts";
import type { ScaleImage } from "./scale-image.ts";

export type * from "./scale-image.ts";

export const scaleImage: ScaleImage = async (uri, { width, height }, type, quality) => {
  const image = new Image();
  image.src = uri;
  await image.decode();
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d");
  // A new canvas is empty. A Firefox that resists fingerprinting gives noise for whatever one holds, and no error.
  const isReadable = context?.getImageData(0, 0, 1, 1).data.every((value) => value === 0);
  if (!context || !isReadable) throw new Error("NO_CANVAS");
  if (type === "image/jpeg") {
    // What is transparent would turn black.
    context.fillStyle = "white";
    context.fillRect(0, 0, width, height);
  }
  context.imageSmoothingQuality = "high";
  context.drawImage(image, 0, 0, width, height);
  return blobFile(await canvas.convertToBlob({ type, quality }));
};
