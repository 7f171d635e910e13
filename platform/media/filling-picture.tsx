import { Image } from "expo-image";
import { type ComponentType, useState } from "react";
import { Platform, StyleSheet } from "react-native";
import type { PixelSize } from "./image-size.ts";

export interface FillingPictureProps {
  source: string;
  /** What a screen reader says of it; nothing when empty. */
  label: string;
  /** Keeps every detail, for a frame that grows under two fingers and has the picture's proportions. */
  isZoomed?: boolean;
  /** Gives the picture's own size, in points. */
  onLoad?: ((size: PixelSize) => void) | undefined;
  onError?: () => void;
}

/**
 * Before Android 10 the library leaves alone also a picture of more than 100 MB, and to draw one ends
 * the app.
 */
const canStretch = Number(Platform.Version) >= 29;

/** A picture from outside, as large as the view around it allows, and shown whole. */
export const FillingPicture: ComponentType<FillingPictureProps> = (props) => {
  const { source, label, isZoomed = false, onLoad, onError } = props;
  const [measured, setMeasured] = useState<string>();
  const isMeasuring = onLoad !== undefined && measured !== source;
  return (
    <Image
      source={source}
      // Without it, a view that a list uses again shows the picture before until the new one is there.
      recyclingKey={source}
      accessible={label !== ""}
      alt={label}
      // Android shrinks a picture to its view, and then gives that size for the picture's own. It
      // leaves alone only what is stretched.
      contentFit={canStretch && (isZoomed || isMeasuring) ? "fill" : "contain"}
      style={[StyleSheet.absoluteFill, isMeasuring && styles.hidden]}
      onLoad={(event) => {
        if (!isMeasuring) return;
        setMeasured(source);
        onLoad(event.source);
      }}
      onError={onError}
    />
  );
};

const styles = StyleSheet.create({ hidden: { opacity: 0 } });
