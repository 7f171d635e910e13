import font from "@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/Ionicons.ttf";
import glyphs from "@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/Ionicons.json";
import { Text } from "react-native";
import type { IconProps } from "./icon.tsx";

export type * from "./icon.tsx";

// A page draws its text anew when the font arrives, so that no icon has to wait for it by itself.
if (typeof FontFace === "function") {
  const face = new FontFace("ionicons", `url("${font}")`);
  document.fonts.add(face);
  face.load().catch(() => {});
}

export const Icon = ({ name, size, color }: IconProps) => (
  <Text
    aria-hidden
    selectable={false}
    // With a width of its own it takes up as much room before the font is there.
    style={{ ...style, width: size, fontSize: size, lineHeight: size, color }}
  >
    {String.fromCodePoint(glyphs[name])}
  </Text>
);

/** As on a phone, icons keep their size when the browser makes texts larger. */
const style: object = { fontFamily: "ionicons", textSizeAdjust: "100%" };
