import { Image } from "react-native";

export interface PixelSize {
  width: number;
  height: number;
}

/** Fails for a file that is no image. */
export const imageSize = (uri: string): Promise<PixelSize> => Image.getSize(uri);
