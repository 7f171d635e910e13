import { getDocumentAsync } from "expo-document-picker";
import {
  getPendingResultAsync,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from "expo-image-picker";
import { secureStore } from "../device/secure-store.ts";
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

const CHAT_KEY = "velmorix.picking_for";

/** When memory is short, Android ends the app behind its camera. The chat has to be known afterwards. */
async function pickFor(chatId: string, pick: () => Promise<ImagePickerResult>) {
  await secureStore.write(CHAT_KEY, chatId).catch(() => {});
  try {
    return photosOf(await pick());
  } finally {
    await secureStore.remove(CHAT_KEY).catch(() => {});
  }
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
      if ((await secureStore.read(CHAT_KEY)) !== chatId) return [];
      const result = await getPendingResultAsync();
      return result && "assets" in result ? photosOf(result) : [];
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
