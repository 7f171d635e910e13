import * as Sharing from "expo-sharing";
import { type FilePath, files } from "#platform/device/files.ts";

/** Hands a file to another program; false when this device can't. */
export type ShareFile = (path: FilePath, mimeType: string) => Promise<boolean>;

export const shareFile: ShareFile = async (path, mimeType) => {
  if (!(await Sharing.isAvailableAsync())) return false;
  await Sharing.shareAsync(files.address(path), { mimeType });
  return true;
};
