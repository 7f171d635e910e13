import { getDocumentAsync } from "expo-document-picker";
import {
  getPendingResultAsync,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from "expo-image-picker";
import { files } from "#platform/device/files.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { imageSize } from "#platform/media/image-size.ts";
import { type ChosenFile, type ChosenPhoto, fileAtUri } from "./chosen-file.ts";

export type { ChosenFile, ChosenPhoto };

/** A picker that is cancelled gives an empty list. The chat is the one that the photos are for. */
export interface Pickers {
  photos(chatId: string): Promise<ChosenPhoto[]>;
  /** At most one photo. */
  camera(chatId: string): Promise<ChosenPhoto[] | "denied">;
  /** Photos for this chat whose picker has outlived the app. They are given once. Never fails. */
  interrupted(chatId: string): Promise<ChosenPhoto[]>;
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

const PICKING_KEY = "velmorix.picking_for";

/** When memory is short, Android ends the app behind its camera. The chat has to be known afterwards. */
async function pickFor(chatId: string, pick: () => Promise<ImagePickerResult>) {
  await secureStore.write(PICKING_KEY, `${Date.now()} ${chatId}`).catch(() => {});
  try {
    return photosOf(await pick());
  } finally {
    await secureStore.remove(PICKING_KEY).catch(() => {});
  }
}

/**
 * The library keeps a result only when Android announces the app's end, which it doesn't when it needs
 * the memory. But the camera has written its photo into a file, which is empty if it was cancelled.
 */
function photoTakenSince(time: number): ChosenPhoto[] {
  const taken = files
    .list("cache/ImagePicker")
    .find(({ size, modifiedAt }) => size > 0 && modifiedAt >= time);
  if (!taken) return [];
  const uri = files.address(taken.path);
  return [{ ...fileAtUri(uri), mimeType: "image/jpeg", pixels: () => imageSize(uri) }];
}

export const pickers: Pickers = {
  photos: (chatId) =>
    pickFor(chatId, () =>
      launchImageLibraryAsync({
        mediaTypes: ["images"],
        allowsMultipleSelection: true,
        quality: 1,
      }),
    ),
  async camera(chatId) {
    const { granted } = await requestCameraPermissionsAsync();
    return granted ? pickFor(chatId, () => launchCameraAsync({ quality: 1 })) : "denied";
  },
  async interrupted(chatId) {
    try {
      const [since, pickedFor] = (await secureStore.read(PICKING_KEY))?.split(" ") ?? [];
      if (pickedFor !== chatId) return [];
      await secureStore.remove(PICKING_KEY);
      const result = await getPendingResultAsync();
      return result && "assets" in result ? photosOf(result) : photoTakenSince(Number(since));
    } catch {
      return [];
    }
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
