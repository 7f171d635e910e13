import type { PixelSize } from "./image-size.ts";

export type * from "./image-size.ts";

export const imageSize = (uri: string): Promise<PixelSize> =>
  new Promise((resolve, reject) => {
    const image = new Image();
    image.addEventListener("load", () =>
      resolve({ width: image.naturalWidth, height: image.naturalHeight }),
    );
    image.addEventListener("error", () => reject(new Error("IMAGE_UNREADABLE")));
    image.src = uri;
  });
