/*
 * Draws the two pills over the inbox, one for the unread chats above the view and one for those
 * below. The range published by the tracker and the signals of the items yield a pill for each
 * side, and each side has a layer that fades its pill in and out. A press goes back up to the
 * tracker, which scrolls, and then to the owner's `onJump`. Each layer stays mounted while its
 * pill is gone, because the fade-out needs the last label.
 */
import { useEffect, useState, useSyncExternalStore } from "react";
import { Animated, Pressable, StyleSheet, Text } from "react-native";
import { type Translate, useI18n } from "#i18n/t.ts";
import { useReducedMotion } from "#platform/look/use-reduced-motion.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";
import type { InboxSignal } from "../types.ts";
import {
  type JumpDirection,
  type JumpPill,
  offscreenUnreads,
  PILL_GAP,
  UNREAD_JUMP_PILL_HEIGHT,
} from "./jump-geometry.ts";
import type { JumpTracker } from "./jump-tracker.ts";

const FADE_IN_MS = 180;
const FADE_OUT_MS = 160;

interface UnreadJumpPillsProps {
  tracker: JumpTracker;
  /**
   * In the same order as the tracker's keys, since the range's indexes are used to slice it.
   */
  signals: readonly InboxSignal[];
  topInset: number;
  bottomInset: number;
  onJump: ((index: number) => void) | undefined;
}

/** Only this renders again when the list scrolls on by a row. */
export function UnreadJumpPills({ tracker, signals, ...props }: UnreadJumpPillsProps) {
  const { topInset, bottomInset } = props;
  const range = useSyncExternalStore(tracker.range.subscribe, tracker.range.read);
  const [hasHadRange, setHadRange] = useState(false);
  // Setting state while rendering makes React render again at once, before the children. The
  // layers thus mount with the first known range, and a pill due by then starts out opaque. Later
  // the flag stays true, so a range that becomes undefined when the list is pulled down fades the
  // pills out instead of removing them.
  if (range && !hasHadRange) setHadRange(true);
  if (!hasHadRange) return null;
  const { above, below } = range ? offscreenUnreads(signals, range) : {};

  function jump(direction: JumpDirection, index: number) {
    tracker.jump(direction, index);
    props.onJump?.(index);
  }

  return (
    <>
      <PillLayer direction="above" pill={above} inset={topInset} onJump={jump} />
      <PillLayer direction="below" pill={below} inset={bottomInset} onJump={jump} />
    </>
  );
}

/**
 * The count is the sum over the whole side, so one chat with three unread gives "3 unread".
 */
function pillLabel({ kind, count }: JumpPill, t: Translate) {
  if (kind === "unread") return count === 1 ? t("1 unread") : t("{count} unread", { count });
  return count === 1 ? t("Needs attention") : t("{count} need attention", { count });
}

interface PillLayerProps {
  direction: JumpDirection;
  /**
   * Undefined while the pill is hidden and also while it fades out.
   */
  pill: JumpPill | undefined;
  inset: number;
  onJump: JumpTracker["jump"];
}

/** A pill that is there from the first render doesn't fade in. */
function PillLayer({ direction, pill, inset, onJump }: PillLayerProps) {
  const { t } = useI18n();
  const isReduced = useReducedMotion();
  const isShown = pill !== undefined;
  // Created once and kept across renders. It starts at its target, so the first run of the effect
  // has nothing to move.
  const [opacity] = useState(() => new Animated.Value(isShown ? 1 : 0));
  // The label outlasts the pill for as long as that fades out.
  const [label, setLabel] = useState<string>();
  // The comparison is what ends this: without it, each render would set state and cause another.
  // When the pill goes, the old label is left alone.
  if (pill && label !== pillLabel(pill, t)) setLabel(pillLabel(pill, t));

  useEffect(() => {
    const fade = Animated.timing(opacity, {
      toValue: isShown ? 1 : 0,
      duration: isReduced ? 0 : isShown ? FADE_IN_MS : FADE_OUT_MS,
      useNativeDriver: false,
    });
    // If the pill comes back during the fade-out, the cleanup stops the animation, `finished` is
    // false and the label survives.
    fade.start(({ finished }) => {
      if (finished && !isShown) setLabel(undefined);
    });
    return () => fade.stop();
  }, [opacity, isShown, isReduced]);

  // Takes the faded pill out of the tree, so that nothing invisible can be pressed. During the
  // fade-out it can still be pressed, but `onPress` then finds no pill and does nothing.
  if (label === undefined) return null;
  const isAbove = direction === "above";
  return (
    <Animated.View
      testID={`home-unread-pill-${direction}`}
      style={[styles.layer, { opacity, [isAbove ? "top" : "bottom"]: PILL_GAP + inset }]}
    >
      <UnreadJumpPill
        direction={direction}
        label={label}
        accessibilityLabel={
          isAbove ? t("{label}, above", { label }) : t("{label}, below", { label })
        }
        onPress={() => pill && onJump(direction, pill.index)}
      />
    </Animated.View>
  );
}

interface UnreadJumpPillProps {
  direction: JumpDirection;
  label: string;
  accessibilityLabel: string;
  onPress: () => void;
}

/**
 * The `hitSlop` of 3 on each side lets a pill 38 high respond over a height of 44.
 */
function UnreadJumpPill({ direction, label, ...press }: UnreadJumpPillProps) {
  const { unread, chatUserForeground: color } = useMobileTokens();
  return (
    <Pressable
      {...press}
      accessibilityRole="button"
      hitSlop={3}
      style={({ pressed }) => [styles.pill, { backgroundColor: unread }, pressed && styles.pressed]}
    >
      <NativeSymbol
        android={direction === "above" ? "chevron-up" : "chevron-down"}
        size={16}
        color={color}
      />
      <Text style={[styles.label, { color }]}>{label}</Text>
    </Pressable>
  );
}

/**
 * The layer spans the full width to centre its pill, and `box-none` lets touches beside the pill
 * through to the list.
 */
const styles = StyleSheet.create({
  layer: {
    position: "absolute",
    start: 0,
    end: 0,
    alignItems: "center",
    pointerEvents: "box-none",
  },
  pill: {
    height: UNREAD_JUMP_PILL_HEIGHT,
    flexDirection: "row",
    alignItems: "center",
    gap: 6,
    paddingStart: 12,
    paddingEnd: 14,
    borderRadius: UNREAD_JUMP_PILL_HEIGHT / 2,
    borderWidth: 1,
    borderColor: "transparent", // forced colours paint it, and take the fill away
    boxShadow: "0 2px 6px rgba(0, 0, 0, 0.22)",
  },
  pressed: { opacity: 0.7 },
  label: { ...typeScale.secondary, fontWeight: fontWeight.medium },
});
