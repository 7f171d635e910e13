import { Image } from "expo-image";
import type { ComponentType } from "react";
import { StyleSheet } from "react-native";

export interface FillingPictureProps {
  source: string;
  /** What a screen reader says of it; nothing when empty. */
  label: string;
  /** Gives the picture's own size, in points. */
  onLoad?: (size: { width: number; height: number }) => void;
  onError?: () => void;
}

/** A picture from outside, as large as the view around it allows, and shown whole. */
export const FillingPicture: ComponentType<FillingPictureProps> = (props) => (
  <Image
    source={props.source}
    // Without it, a view that a list uses again shows the picture before until the new one is there.
    recyclingKey={props.source}
    accessible={props.label !== ""}
    alt={props.label}
    contentFit="contain"
    style={StyleSheet.absoluteFill}
    onLoad={({ source }) => props.onLoad?.(source)}
    onError={props.onError}
  />
);
