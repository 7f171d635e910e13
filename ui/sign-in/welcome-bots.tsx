/*
 * Draws three tilted, rounded figures in a row from a small table, with measures that scale with
 * each figure's size. They are hidden from screen readers, and nothing is drawn in a low window.
 */
import { StyleSheet, View } from "react-native";
import { useLowWindow } from "#platform/look/use-low-window.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { botColors, botEyeColor } from "../theme/bot-palette.ts";

/**
 * The colours also serve as React keys, so they must differ. The second entry is the one drawn in
 * front. At size 68 its corners are 27.2 round and its eyes 6.8 by 14.96.
 */
const bots = [
  { color: botColors[0], size: 48, turn: "-8deg" },
  { color: botColors[3], size: 68, turn: "0deg" },
  { color: botColors[1], size: 48, turn: "8deg" },
];

/** Who waits behind the sign-in. Only to look at, and not where they would push the form away. */
export function WelcomeBots() {
  const { background } = useMobileTokens();
  if (useLowWindow()) return null;
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.group}>
      {bots.map(({ color, size, turn }, index) => (
        <View
          key={color}
          style={[
            styles.bot,
            {
              width: size,
              height: size,
              borderRadius: size * 0.4,
              backgroundColor: color,
              transform: [{ rotate: turn }],
              // The one in the middle stands in front, cut out of its neighbours.
              zIndex: index === 1 ? 1 : 0,
              boxShadow: index === 1 ? `0 0 0 4px ${background}` : undefined,
            },
          ]}
        >
          {["left", "right"].map((side) => (
            <View key={side} style={[styles.eye, { width: size * 0.1, height: size * 0.22 }]} />
          ))}
        </View>
      ))}
    </View>
  );
}

/**
 * The negative margins let neighbours overlap by 10, and flex-end stands the different sizes on
 * one line.
 */
const styles = StyleSheet.create({
  group: { flexDirection: "row", alignItems: "flex-end", justifyContent: "center" },
  bot: {
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 8,
    marginHorizontal: -5,
    borderCurve: "continuous",
  },
  eye: { borderRadius: 8, backgroundColor: botEyeColor },
});
