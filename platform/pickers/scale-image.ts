import type { PixelSize } from "../media/image-size.ts";
import { type ChosenFile, fileAtUri } from "./chosen-file.ts";

/** Saves a copy of an image at another size. `quality` goes from 0 to 1. */
export type ScaleImage = (
  uri: string,
  size: PixelSize,
  mimeType: "image/png" | "image/jpeg",
  quality: number,
) => Promise<ChosenFile>;

export const scaleImage: ScaleImage = async (uri, { width, height }, mimeType, quality) => {
  // The import fails on a device without the native part, which the caller treats as any failure.
  const { ImageManipulator, SaveFormat } = await import("expo-image-manipulator");
  const context = ImageManipulator.manipulate(uri);
  try {
    // With one side given, the picture keeps its proportions whichever way the camera was held.
    const image = await context.resize(width >= height ? { width } : { height }).renderAsync();
    const format = mimeType === "image/png" ? SaveFormat.PNG : SaveFormat.JPEG;
    const saving = image.saveAsync({ format, compress: quality });
    return fileAtUri((await saving.finally(() => image.release())).uri);
  } finally {
    context.release();
  }
};
