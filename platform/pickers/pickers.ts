import { getDocumentAsync } from "expo-document-picker";
import {
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from "expo-image-picker";
import { type ChosenFile, type ChosenPhoto, fileAtUri } from "./chosen-file.ts";

export type { ChosenFile, ChosenPhoto };

/** A picker that is cancelled gives an empty list. */
export interface Pickers {
  photos(): Promise<ChosenPhoto[]>;
  /** At most one photo. */
  camera(): Promise<ChosenPhoto[] | "denied">;
  documents(): Promise<ChosenFile[]>;
}

const photosOf = ({ assets }: ImagePickerResult): ChosenPhoto[] =>
  (assets ?? []).map(({ uri, fileName, mimeType, assetId, width, height }) => ({
    ...fileAtUri(uri),
    name: fileName,
    mimeType,
    assetId,
    pixels: async () => ({ width, height }),
  }));

export const pickers: Pickers = {
  async photos() {
    return photosOf(
      await launchImageLibraryAsync({
        mediaTypes: ["images"],
        allowsMultipleSelection: true,
        quality: 1,
      }),
    );
  },
  async camera() {
    const { granted } = await requestCameraPermissionsAsync();
    return granted ? photosOf(await launchCameraAsync({ quality: 1 })) : "denied";
  },
  async documents() {
    const { assets } = await getDocumentAsync({ multiple: true, copyToCacheDirectory: true });
    return (assets ?? []).map(({ uri, size, name, mimeType }) => ({
      ...fileAtUri(uri, size),
      name,
      mimeType,
    }));
  },
};
