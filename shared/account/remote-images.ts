/** Whether images that lie elsewhere on the web may be loaded: "on" or "off". */
export const REMOTE_IMAGES_STORAGE_KEY = "tovela.loadRemoteImages";

export function normalizeRemoteImagesPreference(value: string | null | undefined): "on" | "off" {
  return value?.trim().toLowerCase() === "on" ? "on" : "off";
}
