import { Image } from "expo-image";

/** Android keeps a copy of each picture that was shown, also of those that came from a file. */
export const clearPictures = (): void => void Image.clearDiskCache().catch(() => {});
