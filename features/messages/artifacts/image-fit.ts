import type { PixelSize } from "#platform/media/image-size.ts";

/** Never larger than the image itself. */
export function fitImageSize(natural: PixelSize, maxWidth: number, maxHeight: number): PixelSize {
  const width = Math.max(1, natural.width);
  const height = Math.max(1, natural.height);
  const factor = Math.min(1, maxWidth / width, maxHeight / height);
  return {
    width: Math.max(1, Math.round(width * factor)),
    height: Math.max(1, Math.round(height * factor)),
  };
}

/** An SVG is a document that may hold scripts, so it is treated as a file. */
export function isInlineImageMimeType(mimeType: string | null | undefined): boolean {
  const type = (mimeType ?? "").toLowerCase().replace(/;.*/s, "").trim();
  return type.startsWith("image/") && type !== "image/svg+xml";
}
