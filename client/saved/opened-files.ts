import { type FilePath, files } from "#platform/device/files.ts";
import { clearPictures } from "#platform/media/picture-cache.ts";

const folders: FilePath[] = [
  "cache/artifact-previews",
  "cache/artifact-shares",
  // Android's pickers copy what is picked, and its scaler what it has scaled.
  "cache/DocumentPicker",
  "cache/ImagePicker",
  "cache/ImageManipulator",
  "cache/Audio", // a recording that was under way when Android ended the app
];

/** For the end of a session: the next person at this device may not be the same. */
export function clearOpenedFiles(): void {
  for (const folder of folders) files.remove(folder);
  files.removeLoose();
  clearPictures();
}
