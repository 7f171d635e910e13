import { File } from "expo-file-system";
import type { PixelSize } from "../media/image-size.ts";

/** A file that the person has picked or dropped. Nothing of it is read until it is asked for. */
export interface ChosenFile {
  uri: string;
  name?: string | null | undefined;
  mimeType?: string | null | undefined;
  /** In bytes, where the system knows it. */
  size: number | undefined;
  readBase64: () => Promise<string>;
}

export interface ChosenPhoto extends ChosenFile {
  /** Its id in the photo library. */
  assetId?: string | null | undefined;
  /** Zero, or a failure, where the size isn't known. */
  pixels: () => Promise<PixelSize>;
}

export function fileAtUri(uri: string, size?: number): ChosenFile {
  const file = new File(uri);
  return { uri, size: file.size > 0 ? file.size : size, readBase64: () => file.base64() };
}
