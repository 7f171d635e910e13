import { useEffect, useState } from "react";
import { Animated, StyleSheet, View } from "react-native";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import type { CallPhase } from "./call-store.ts";

const barHeights = [9, 15, 21, 15, 9];
const REST_SCALE = 0.35;
const STAGGER_MS = 90;

/** Moves slowly while the call listens and quickly while the bot speaks. */
export function Waveform({ phase }: { phase: CallPhase }) {
  const isStill = useReducedMotion() || phase === "thinking";
  const halfBeat = phase === "speaking" ? 300 : 600;
  return (
    <View aria-hidden style={styles.bars}>
      {barHeights.map((height, index) => (
        <Bar key={index} height={height} delay={index * STAGGER_MS} halfBeat={isStill ? undefined : halfBeat} />
      ))}
    </View>
  );
}
