/*
 * Draws a row of reaction chips, one per emoji in the map and in the map's own order, with the
 * count after the emoji once it is above 1. A pending like gets a 👍 chip of its own that grows in,
 * and it gives way as soon as the map holds a 👍. With nothing to show, no row is drawn, so its
 * margin takes no space either.
 */
import { StyleSheet, Text, View } from "react-native";
import Animated, { Keyframe } from "react-native-reanimated";
import type { MessageReaction } from "#contract/reactions.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";

export interface ReactionChipsProps {
  /** In the order in which they came. */
  reactions: ReadonlyMap<MessageReaction, number> | undefined;
  /** A like that the server hasn't confirmed yet. */
  isLikePending: boolean;
  isOwnMessage: boolean;
}

export function ReactionChips({ reactions, isLikePending, isOwnMessage }: ReactionChipsProps) {
  const { muted, foreground } = useMobileTokens();
  const counts = [...(reactions ?? [])];
  // With 👍 at 2 in the map and a like pending, this is false and the row shows just 👍 2.
  const showsPending = isLikePending && !reactions?.has("👍");
  if (counts.length === 0 && !showsPending) return null;
  const chip = [styles.chip, { backgroundColor: muted, color: foreground }];
  return (
    // The message's own label tells of them.
    <View aria-hidden style={[styles.chips, isOwnMessage && { justifyContent: "flex-end" }]}>
      {counts.map(([emoji, count]) => (
        <Text key={emoji} style={chip}>
          {count > 1 ? `${emoji} ${count}` : emoji}
        </Text>
      ))}
      {showsPending ? (
        <Animated.View entering={growIn}>
          <Text style={chip}>👍</Text>
        </Animated.View>
      ) : null}
    </View>
  );
}

const growIn = new Keyframe({
  0: { transform: [{ scale: 0.9 }] },
  100: { transform: [{ scale: 1 }] },
}).duration(150);

const styles = StyleSheet.create({
  chips: { flexDirection: "row", flexWrap: "wrap", gap: 4, marginTop: 4 },
  chip: {
    fontSize: 13,
    lineHeight: 18,
    overflow: "hidden",
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 16,
    userSelect: "none",
  },
});
