import { type ReactNode, useEffect, useRef, useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import Animated, {
  Easing,
  FadeIn,
  FadeOut,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from "react-native-reanimated";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { useAvatarOnScreen } from "#features/avatars/on-screen.tsx";
import { fadeAway } from "#platform/look/fade-away.ts";
import { useReducedMotion } from "#platform/look/use-reduced-motion.ts";
import { runStatusOf } from "#shared/runs/run-status.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { MAX_FONT_SCALE, typeScale } from "#ui/theme/tokens.ts";
import { PhotoDots } from "../message-row/photo-dots.tsx";

export const MARK_SIZE = 28;
export const ROW_HEIGHT = 40;
export const ROW_MS = 260;
export const MARK_SPRING = { duration: 480, dampingRatio: 0.6 };
const TURN_MS = 2000;
const FADE_MS = 350;

/** A bot that is working on a reply. */
export interface WorkingBot {
  id: string;
  name: string;
  /** Its avatar value. */
  color: string;
  avatarSet?: string | undefined;
  status?: string | undefined;
  /** It is writing its reply at this moment. */
  composing?: boolean | undefined;
}

export interface ActivityMarkProps {
  bots: readonly WorkingBot[];
  /** The list follows its newest end, where the mark stands. */
  atBottom: boolean;
  label?: string | undefined;
  icon?: ReactNode;
}

/** The faces of the bots at work, one after the other, and what they do. */
export function ActivityMark({ bots, atBottom, label, icon }: ActivityMarkProps) {
  const { mutedForeground } = useMobileTokens();
  const isStill = useReducedMotion();
  const isOnScreen = useAvatarOnScreen();
  const turns = bots.length > 1 && !isStill && isOnScreen;
  const bot = useTurn(bots, turns);
  const rowStyle = useGrowingRow(isStill);
  const faceStyle = usePop(isStill, atBottom);
  if (!bot) return null;
  return (
    <Animated.View exiting={fadeAway(ROW_MS)} style={[styles.row, rowStyle]}>
      <Animated.View style={[styles.face, faceStyle]}>
        <Animated.View
          key={bot.id}
          entering={bots.length > 1 ? FadeIn.duration(FADE_MS) : undefined}
          exiting={bots.length > 1 ? FadeOut.duration(FADE_MS) : undefined}
          style={StyleSheet.absoluteFill}
        >
          <Face bot={bot} isOnScreen={isOnScreen} />
        </Animated.View>
      </Animated.View>
      {label ? (
        <View style={styles.doing}>
          {icon}
          <Text
            numberOfLines={1}
            maxFontSizeMultiplier={MAX_FONT_SCALE}
            style={[styles.label, { color: mutedForeground }]}
          >
            {label}
          </Text>
        </View>
      ) : null}
    </Animated.View>
  );
}

function Face({ bot, isOnScreen }: { bot: WorkingBot; isOnScreen: boolean }) {
  const { id, color, avatarSet, status, composing = false } = bot;
  if (color.startsWith("data:image/")) return <PhotoDots typing={composing} paused={!isOnScreen} />;
  return (
    <BotAvatar
      color={color}
      avatarSet={avatarSet}
      identity={id}
      size={MARK_SIZE}
      status={runStatusOf(status)}
      motion="running"
      composing={composing}
      pokeable
    />
  );
}

function useTurn(bots: readonly WorkingBot[], turns: boolean): WorkingBot | undefined {
  const [turn, setTurn] = useState(0);
  useEffect(() => {
    if (!turns) return undefined;
    const timer = setInterval(() => setTurn((count) => count + 1), TURN_MS);
    return () => clearInterval(timer);
  }, [turns]);
  return bots[turn % bots.length];
}

function useGrowingRow(isStill: boolean) {
  const height = useSharedValue(isStill ? ROW_HEIGHT : 0);
  useEffect(() => {
    height.set(withTiming(ROW_HEIGHT, { duration: ROW_MS, easing: Easing.out(Easing.cubic) }));
  }, [height]);
  return useAnimatedStyle(() => ({ height: height.get() }));
}

/** Once, and only under the reader's eyes. */
function usePop(isStill: boolean, atBottom: boolean) {
  const scale = useSharedValue(isStill ? 1 : 0);
  const hasPopped = useRef(false);
  useEffect(() => {
    if (!atBottom || hasPopped.current) return;
    hasPopped.current = true;
    scale.set(withSpring(1, MARK_SPRING));
  }, [atBottom, scale]);
  return useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", gap: 8, overflow: "hidden" },
  face: { width: MARK_SIZE, height: MARK_SIZE, flexShrink: 0 },
  doing: { flexShrink: 1, flexDirection: "row", alignItems: "center", gap: 8 },
  label: { ...typeScale.secondary, flexShrink: 1 },
});
