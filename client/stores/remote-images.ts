import {
  normalizeRemoteImagesPreference,
  REMOTE_IMAGES_STORAGE_KEY,
} from "#shared/account/remote-images.ts";
import { createStoredPreference } from "./stored-preference.ts";

/** Whether messages load images from elsewhere by themselves: those who host them learn who reads. */
const preference = createStoredPreference(
  "images",
  REMOTE_IMAGES_STORAGE_KEY,
  normalizeRemoteImagesPreference,
);

export const loadRemoteImagesPreference = preference.load;
export const setRemoteImagesPreference = preference.set;
export const subscribeRemoteImages = preference.subscribe;
export const getCachedRemoteImagesEnabled = (): boolean => preference.current() === "on";
