import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { Picture } from "#platform/media/picture.tsx";
import { type Colors, useThemedStyles } from "../theme/appearance.ts";

export interface ConnectorIconProps {
  name: string;
  /** The address of a bitmap or a vector image. */
  logo?: string | null | undefined;
  /** 36 when not given. */
  size?: number;
}

/** A square with the logo. A letter stands in for one that is missing or can't be drawn. */
export function ConnectorIcon({ name, logo, size = 36 }: ConnectorIconProps) {
  const styles = useThemedStyles(createStyles);
  const [broken, setBroken] = useState<string>();
  const isSmall = size < 24;
  const shape = { width: size, height: size, borderRadius: isSmall ? Math.round(size / 4) : 10 };
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={[styles.frame, shape]}>
      {logo && logo !== broken ? (
        <Picture
          source={logo}
          size={size - (isSmall ? 2 : 8)}
          fit="contain"
          onError={() => setBroken(logo)}
        />
      ) : (
        <Text
          allowFontScaling={false}
          style={[styles.letter, { fontSize: isSmall ? Math.round(size * 0.6) : 16 }]}
        >
          {initialOf(name)}
        </Text>
      )}
    </View>
  );
}

function initialOf(name: string): string {
  const [first = "?"] = name.trim(); // whole characters, also those that take two units
  return first.toUpperCase();
}

const createStyles = (native: Colors) =>
  StyleSheet.create({
    frame: {
      alignItems: "center",
      justifyContent: "center",
      overflow: "hidden",
      backgroundColor: native.fillPressed,
    },
    letter: { color: native.label, fontWeight: "600" },
  });
