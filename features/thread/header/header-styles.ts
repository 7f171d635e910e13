import { StyleSheet } from "react-native";
import { HEADER_CONTROL_SIZE } from "#ui/controls/header-metrics.ts";
import { mobileTokens } from "#ui/theme/appearance.ts";
import { transparentColor } from "#ui/theme/colors.ts";
import { typeScale } from "#ui/theme/tokens.ts";

/** What header and composer of a thread have in common. Made by `useThemedStyles`. */
export function createThreadHeaderStyles() {
  const { background, foreground, glassFill, glassStroke } = mobileTokens();
  const clear = transparentColor(background);
  return StyleSheet.create({
    titleCapsule: {
      flexDirection: "row",
      alignItems: "center",
      gap: 8,
      maxWidth: 220,
      minHeight: HEADER_CONTROL_SIZE,
      paddingStart: 14,
      paddingEnd: 10,
      borderRadius: 999,
    },
    titleCapsuleFill: { backgroundColor: glassFill },
    title: { flexShrink: 1, ...typeScale.cardTitle, color: foreground },
    circleButton: { flex: 1, alignItems: "center", justifyContent: "center", borderRadius: 999 },
    composerFill: {
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: glassStroke,
      backgroundColor: glassFill,
    },
    statusBarFade: {
      position: "absolute",
      top: 0,
      left: 0,
      right: 0,
      backgroundImage: `linear-gradient(to bottom, ${background} 0%, ${background} 60%, ${clear} 100%)`,
    },
    /** Softens the messages that scroll away below the header. */
    headerFade: {
      position: "absolute",
      top: 0,
      left: 0,
      right: 0,
      height: 16,
      backgroundImage: `linear-gradient(to bottom, ${background}, ${clear})`,
    },
    /** Softens the messages that scroll away behind the composer. */
    composerFade: {
      position: "absolute",
      bottom: "100%",
      left: -20,
      right: -20,
      height: 24,
      // The newest message comes to rest 16 above it, unshaded.
      backgroundImage: `linear-gradient(to top, ${background}, ${clear} 66%)`,
    },
  });
}

export type ThreadHeaderStyles = ReturnType<typeof createThreadHeaderStyles>;
