import { Image } from "expo-image";
import { useContext } from "react";
import { StyleSheet, View } from "react-native";
import { typeScale } from "#ui/theme/tokens.ts";
import { LinkFaviconsContext, useLinkFavicon } from "./favicons.ts";

/** The icon of a link's site, or a globe. It stands in the line like a letter. */
export function LinkFavicon({ href, plate }: { href: string; plate: string }) {
  const globe = useContext(LinkFaviconsContext)?.globe;
  const { icon, unusable } = useLinkFavicon(href);
  return (
    <View aria-hidden style={styles.box}>
      <View style={[styles.tile, icon !== null && { backgroundColor: plate, padding: 2 }]}>
        {icon === null ? (
          globe
        ) : (
          <Image
            source={icon}
            contentFit="contain"
            style={styles.icon}
            onError={unusable}
            onLoad={({ source }) => {
              // Some sites answer with a single dot.
              if (source.width <= 1 || source.height <= 1) unusable();
            }}
          />
        )}
      </View>
    </View>
  );
}

const TILE = 18;
/** Letters are about this much of the font's size high. */
const LETTER_HEIGHT = 0.7 * typeScale.body.fontSize;

const styles = StyleSheet.create({
  box: {
    width: 22,
    height: TILE,
    alignItems: "center",
    transform: [{ translateY: (TILE - LETTER_HEIGHT) / 2 }],
  },
  tile: {
    width: TILE,
    height: TILE,
    padding: 1,
    borderRadius: 5,
    overflow: "hidden",
    alignItems: "center",
    justifyContent: "center",
  },
  icon: { width: "100%", height: "100%" },
});
