/*
 * Draws the images of a message according to where they come from. One carried in the message is
 * shown at once, one on another server once the preference or a press allows it, and any other
 * address becomes text. Until a remote image may load, a placeholder names its host. Presses are
 * recorded in a set outside React, so the components count up a state of their own to draw again.
 * Whatever may be shown ends in the same fitted frame, which remembers sizes by address.
 */
import { useContext, useReducer, useState } from "react";
import { ActivityIndicator, StyleSheet, Text, View } from "react-native";
import { GuardedPressable } from "#platform/input/press-guard.tsx";
import { FillingPicture } from "#platform/media/filling-picture.tsx";
import type { PixelSize } from "#platform/media/image-size.ts";
import { MarkdownRenderContext } from "./contexts.ts";
import {
  inlineMarkdownImageSrc,
  markRemoteImageLoaded,
  remoteImageRenders,
  type RemoteImageRef,
  remoteMarkdownImage,
  RemoteImagesContext,
} from "./images.ts";
import { sanitizeMarkdownUrl } from "./links/addresses.ts";
import { linkHost } from "./links/link-labels.ts";
import { BlockLink, NativeLink } from "./links/link.tsx";
import { cellPlainText, type MarkdownNode } from "./parse/nodes.ts";
import { markdownStyles } from "./styles.ts";

interface MarkdownImageProps {
  node: MarkdownNode;
  /** The address of the link around it. */
  link?: string | undefined;
}

export function MarkdownImage({ node, link }: MarkdownImageProps) {
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  const alt = cellPlainText(node);
  const inline = inlineMarkdownImageSrc(node.address);
  // This comes before the link is looked at: the data is already in the message, so even a
  // rejected link doesn't keep it from being drawn.
  if (inline !== undefined) return <FittedImage source={inline} label={alt} />;
  // There are three cases: no link, an accepted one and a rejected one. The last two both count as
  // inside a link below, but a rejected one is drawn as ordinary text and loads nothing.
  const isLinked = link !== undefined && sanitizeMarkdownUrl(link) !== undefined;
  const remote = remoteMarkdownImage(node.address);
  if (!remote)
    return <Text style={isLinked ? styles.linkLine : styles.text}>{alt || node.address}</Text>;
  return (
    <RemoteMarkdownImage
      image={remote}
      alt={alt}
      title={node.title}
      insideLink={link !== undefined}
      rejectedLink={link !== undefined && !isLinked}
    />
  );
}

interface RemoteMarkdownImageProps {
  image: RemoteImageRef;
  alt: string;
  title?: string;
  insideLink?: boolean;
  /** Inside a link that may not be opened nothing loads either. */
  rejectedLink?: boolean;
  onLoad?: () => void;
}

/** Another server learns who reads its image, so the user decides whether it loads. */
export function RemoteMarkdownImage({
  image,
  alt,
  title,
  insideLink = false,
  rejectedLink = false,
  onLoad,
}: RemoteMarkdownImageProps) {
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  const preference = useContext(RemoteImagesContext);
  // The set of loaded addresses isn't React state, so a change to it draws nothing by itself.
  // Counting up makes this component ask `remoteImageRenders` again.
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  if (remoteImageRenders(image.href, preference, rejectedLink)) {
    return <FittedImage source={image.href} label={alt} />;
  }
  // Inside a link there is no button to load the image; its text stands in for it and leaves the
  // press to the link.
  if (insideLink) {
    return <Text style={rejectedLink ? styles.text : styles.linkLine}>{alt || image.host}</Text>;
  }
  return (
    <GuardedPressable
      role="button"
      aria-label={alt ? `${alt}, ${image.host}` : image.host}
      accessibilityHint={title}
      hitSlop={6}
      style={styles.imagePlaceholder}
      onPress={(event) => {
        // Without this the press could also reach a pressable around the placeholder.
        event.stopPropagation();
        // The address has to be marked before both redraws, which look it up again.
        markRemoteImageLoaded(image.href);
        onLoad?.();
        redraw();
      }}
    >
      <View style={styles.imagePlaceholderIcon} />
      {alt ? (
        <Text numberOfLines={1} style={styles.imagePlaceholderAlt}>
          {alt}
        </Text>
      ) : null}
      <Text numberOfLines={1} style={styles.imagePlaceholderHost}>
        {image.host}
      </Text>
    </GuardedPressable>
  );
}

interface LinkedRemoteImageProps {
  href: string;
  image: RemoteImageRef;
  alt: string;
  title: string;
}

/** An image that is a link: while it isn't loaded, image and link are pressed apart. */
export function LinkedRemoteImage({ href, image, alt, title }: LinkedRemoteImageProps) {
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  const preference = useContext(RemoteImagesContext);
  // The placeholder's own redraw doesn't reach this component. Its `onLoad` calls this one, so
  // that the pair below gives way to one linked image.
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  if (remoteImageRenders(image.href, preference, false)) {
    return (
      <BlockLink href={href}>
        <FittedImage source={image.href} label={alt} />
      </BlockLink>
    );
  }
  // The placeholder isn't told about the link, or it would be drawn as text and couldn't be
  // pressed to load the image. The link stands beside it under its host.
  return (
    <View style={styles.linkedImage}>
      <RemoteMarkdownImage image={image} alt={alt} title={title} onLoad={redraw} />
      <NativeLink href={href} style={styles.linkLine}>
        {linkHost(href)}
      </NativeLink>
    </View>
  );
}

/** By address. A message that is scrolled to again has its height from the start. */
const knownSizes = new Map<string, PixelSize>();

/** As large as the image is, or as wide as there is room. */
function FittedImage({ source, label }: { source: string; label: string }) {
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  // A size known from an earlier mount gives the frame its final shape in the first render, and
  // `onLoad` is then left out.
  const [size, setSize] = useState(() => knownSizes.get(source));
  const [hasFailed, setHasFailed] = useState(false);
  if (hasFailed) return <Text style={styles.text}>{label || linkHost(source)}</Text>;

  function takeSize(loaded: PixelSize) {
    // A side of 0 would make the aspect ratio 0, infinite or not a number, so such an image gets
    // 300 by 150, a ratio of 2.
    const own = loaded.width > 0 && loaded.height > 0 ? loaded : unsized;
    // An image that the message itself carries is its own, long address.
    if (!source.startsWith("data:")) knownSizes.set(source, own);
    setSize(own);
  }

  return (
    <View
      style={[
        fitted.frame,
        size ? { width: size.width, aspectRatio: size.width / size.height } : fitted.loading,
      ]}
    >
      <FillingPicture
        source={source}
        label={label}
        onLoad={size ? undefined : takeSize}
        onError={() => setHasFailed(true)}
      />
      {size || source.startsWith("data:") ? null : <ActivityIndicator />}
    </View>
  );
}

/** Vector images may have no size of their own. */
const unsized = { width: 300, height: 150 };

/**
 * The frame is 240 by 120 until a size is known. `maxWidth` then narrows a wide image, and the
 * aspect ratio lowers its height to match.
 */
const fitted = StyleSheet.create({
  frame: { maxWidth: "100%", borderRadius: 10, overflow: "hidden" },
  loading: { width: 240, height: 120, justifyContent: "center" },
});
