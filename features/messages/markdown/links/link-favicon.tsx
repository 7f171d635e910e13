import { useContext } from "react";
import { StyleSheet, View } from "react-native";
import { copiedAs } from "#platform/device/copied-as.ts";
import { FillingPicture } from "#platform/media/filling-picture.tsx";
import { typeScale } from "#ui/theme/tokens.ts";
import { LinkFaviconsContext, useLinkFavicon } from "./favicons.ts";

interface LinkFaviconProps {
  href: string;
  plate: string;
  globeColor: string;
}

/** The icon of a link's site, or a globe. It stands in the line like a letter. */
export function LinkFavicon({ href, plate, globeColor }: LinkFaviconProps) {
  const globe = useContext(LinkFaviconsContext)?.globe;
  const { icon, unusable } = useLinkFavicon(href);
  return (
    <View {...copiedAs("")} aria-hidden style={styles.box}>
      {icon === null ? (
        <View style={styles.tile}>{globe?.(globeColor)}</View>
      ) : (
        <View style={[styles.tile, { backgroundColor: plate }]}>
          <View style={styles.icon}>
            <FillingPicture
              source={icon}
              label=""
              onError={unusable}
              onLoad={({ width, height }) => {
                // Some sites answer with a single dot.
                if (width <= 1 || height <= 1) unusable();
              }}
            />
          </View>
        </View>
      )}
    </View>
  );
}

const TILE = 18;
/** Letters are about this much of the font's size high. */
const LETTER_HEIGHT = 0.7 * typeScale.body.fontSize;

const styles = StyleSheet.create({
  // As high as a letter, so that the line doesn't grow. The tile sticks out at both ends.
  box: { width: 22, height: LETTER_HEIGHT },
  tile: {
    position: "absolute",
    top: (LETTER_HEIGHT - TILE) / 2,
    start: 0,
    width: TILE,
    height: TILE,
    borderRadius: 5,
    overflow: "hidden",
    alignItems: "center",
    justifyContent: "center",
  },
  icon: { width: TILE - 4, height: TILE - 4 },
});
