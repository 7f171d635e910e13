import { blobToBase64 } from "../device/blob-base64.web.ts";
import type { ChosenFile } from "./chosen-file.ts";

/** For the browser's forms. A chosen file stays on the disk until it is read. */
export const blobFile = (blob: Blob, name?: string): ChosenFile => ({
  uri: URL.createObjectURL(blob),
  name,
  mimeType: blob.type,
  size: blob.size,
  readBase64: () => blobToBase64(blob),
});
