import Ionicons from "@expo/vector-icons/Ionicons";
import type { ComponentType } from "react";

export type GlyphName = keyof typeof Ionicons.glyphMap;

export interface IconProps {
  name: GlyphName;
  size: number;
  color: string;
}

/** A glyph of the icon font. It says nothing to a screen reader: what it stands in does. */
export const Icon: ComponentType<IconProps> = (props) => <Ionicons {...props} aria-hidden />;
