import { createContext } from "react";
import { parseUrl, sanitizeMarkdownImageUrl } from "./links/addresses.ts";

/** Whether images of other servers load without being asked for. */
export const RemoteImagesContext = createContext(false);

export interface RemoteImageRef {
  href: string;
  host: string;
}

const MAX_INLINE_IMAGE_LENGTH = 1_048_576;

/** An image that the message itself carries. SVG could bring scripts and addresses of its own. */
export function inlineMarkdownImageSrc(source: string): string | undefined {
  const trimmed = source.trim();
  const isImage = /^data:image\/(png|gif|jpe?g|webp);base64,[a-z\d+/=]+$/i;
  return trimmed.length <= MAX_INLINE_IMAGE_LENGTH && isImage.test(trimmed) ? trimmed : undefined;
}

export function remoteMarkdownImage(source: string): RemoteImageRef | undefined {
  const href = sanitizeMarkdownImageUrl(source);
  const host = href === undefined ? undefined : parseUrl(href)?.host;
  return href !== undefined && host !== undefined ? { href, host } : undefined;
}

/** What the user has asked for stays loaded until the app ends. */
const loaded = new Set<string>();

export const remoteImageLoaded = (address: string): boolean => loaded.has(address);

export const markRemoteImageLoaded = (address: string): void => void loaded.add(address);

export const remoteImageRenders = (
  address: string,
  preference: boolean,
  rejectedLink: boolean,
): boolean => !rejectedLink && (preference || remoteImageLoaded(address));
