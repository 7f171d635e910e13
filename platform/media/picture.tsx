import { Image } from "expo-image";
import type { ComponentType } from "react";

export interface PictureProps {
  /** The address of a bitmap or a vector image. */
  source: string;
  /** The side of the square, in points. */
  size: number;
  /** "cover" fills the square, "contain" shows the whole picture. */
  fit: "cover" | "contain";
  isRound?: boolean;
  onError: () => void;
}

/** A small square picture from outside. It says nothing to a screen reader. */
export const Picture: ComponentType<PictureProps> = ({ source, size, fit, isRound, onError }) => (
  <Image
    source={source}
    // Without it, a view that a list uses again shows the picture before until the new one is there.
    recyclingKey={source}
    accessible={false}
    contentFit={fit}
    onError={onError}
    style={{ width: size, height: size, borderRadius: isRound ? size / 2 : 0 }}
  />
);
