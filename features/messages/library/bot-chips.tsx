import { type ComponentRef, type ReactNode, useEffect, useRef, useState } from "react";
import {
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
} from "react-native";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { useI18n } from "#i18n/t.ts";
import { rowKeys, tabStop } from "#platform/input/row-keys.ts";
import { filledLook } from "#platform/look/page-look.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";
import type { KnownBot } from "../types.ts";

const EDGE = 16;
/** So many chips are drawn at a time, which is more than any window shows. */
const STEP = 30;

interface BotChipsProps {
  bots: readonly KnownBot[];
  /** Nothing for all bots. */
  chosen: string | undefined;
  onChoose: (botId: string | undefined) => void;
}

export function BotChips({ bots, chosen, onChoose }: BotChipsProps) {
  const { t } = useI18n();
  const strip = useRef<ComponentRef<typeof ScrollView>>(null);
  // The chip that the screen was opened with is scrolled into view, once.
  const [first] = useState(chosen);
  const isRevealed = useRef(false);
  const [viewport, setViewport] = useState(0);
  const [content, setContent] = useState(0);
  const [chipEnd, setChipEnd] = useState(Infinity);
  useEffect(() => {
    if (isRevealed.current || chosen !== first || viewport === 0 || content < chipEnd) return;
    isRevealed.current = true;
    strip.current?.scrollTo({ x: Math.max(0, chipEnd + EDGE - viewport), animated: false });
  }, [chosen, first, viewport, content, chipEnd]);

  const [drawn, setDrawn] = useState(STEP);
  const shown = bots.slice(0, Math.max(drawn, bots.findIndex(({ id }) => id === first) + 1));
  const isShown = shown.some(({ id }) => id === chosen);

  /** One view ahead. */
  function drawOn({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    const end = Math.abs(contentOffset.x) + 2 * layoutMeasurement.width;
    if (end > contentSize.width && shown.length < bots.length) setDrawn(shown.length + STEP);
  }

  const noteEnd = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    setChipEnd(layout.x + layout.width);

  return (
    <ScrollView
      ref={strip}
      {...rowKeys}
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      onLayout={({ nativeEvent }) => setViewport(nativeEvent.layout.width)}
      onContentSizeChange={setContent}
      onScroll={drawOn}
      scrollEventThrottle={16}
      style={styles.strip}
      contentContainerStyle={styles.chips}
    >
      <Chip
        label={t("All bots")}
        active={!chosen}
        isTabStop={!isShown}
        onPress={() => onChoose(undefined)}
      />
      {shown.map(({ id, name, color, avatarSet }) => (
        <Chip
          key={id}
          label={name}
          active={chosen === id}
          isTabStop={chosen === id}
          avatar={<BotAvatar identity={id} color={color} avatarSet={avatarSet} size={16} />}
          onPress={() => onChoose(id)}
          onLayout={id === first ? noteEnd : undefined}
        />
      ))}
    </ScrollView>
  );
}

interface ChipProps {
  label: string;
  active: boolean;
  isTabStop: boolean;
  avatar?: ReactNode;
  onPress: () => void;
  onLayout?: ((event: LayoutChangeEvent) => void) | undefined;
}

function Chip({ label, active, isTabStop, avatar, onPress, onLayout }: ChipProps) {
  const tokens = useMobileTokens();
  const color = active ? tokens.primaryForeground : tokens.foreground;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ selected: active }}
      {...ariaState("button", { selected: active })}
      {...filledLook}
      {...tabStop(isTabStop)}
      hitSlop={4}
      onPress={onPress}
      onLayout={onLayout}
      style={[styles.chip, { backgroundColor: active ? tokens.primary : tokens.secondary }]}
    >
      {avatar}
      <Text numberOfLines={1} style={[styles.label, { color }]}>
        {label}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0, flexShrink: 0 },
  chips: { paddingHorizontal: EDGE, paddingVertical: 8, gap: 8 },
  chip: {
    minHeight: 36,
    maxWidth: 220,
    paddingHorizontal: 14,
    flexDirection: "row",
    alignItems: "center",
    gap: 6,
    borderRadius: 999,
  },
  label: { ...typeScale.caption, flexShrink: 1, fontWeight: fontWeight.medium },
});
