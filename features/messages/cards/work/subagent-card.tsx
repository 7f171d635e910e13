import { type ComponentRef, useRef, useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle, withTiming } from "react-native-reanimated";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { type Translate, useI18n } from "#i18n/t.ts";
import { pressShape } from "#platform/look/page-look.ts";
import { useReducedMotion } from "#platform/look/use-reduced-motion.ts";
import { displayName } from "#shared/text/display-names.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { androidRipple, withAlpha } from "#ui/controls/press.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { ChatMarkdown } from "../../markdown/chat-markdown.tsx";
import type { HelperMeasure, HelperToggle, MessageActionProps } from "../../types.ts";
import { cardStyles } from "../card-styles.ts";
import { CardNote, CardStatus, CardTitle } from "../card-texts.tsx";
import type { WorkStatus } from "./status-card.tsx";

export interface SubagentCardProps {
  block: MessageBlockOf<"subagent">;
  actionProps: MessageActionProps;
  onHelperToggle: HelperToggle | undefined;
}

/** By agent id. A card stays open when its live message gives way to the final one, or scrolls off. */
const expandedAgents = new Set<string>();

function subagentStatus(status: string, t: Translate): WorkStatus {
  if (status === "running") return { text: t("Running"), tone: "warning" };
  if (status === "failed") return { text: t("Failed"), tone: "destructive" };
  return { text: status === "completed" ? t("Completed") : status, tone: "success" };
}

/** A helper that a bot has started. What it has found so far shows on a press. */
export function SubagentCard({ block, actionProps, onHelperToggle }: SubagentCardProps) {
  const { t } = useI18n();
  const tokens = useMobileTokens();
  const colorScheme = useResolvedAppearance();
  const card = useRef<ComponentRef<typeof View>>(null);
  const [expanded, setExpanded] = useState(() => expandedAgents.has(block.agentId));
  const status = subagentStatus(block.status, t);
  const findings = block.result || block.progress;

  function toggle() {
    if (expanded) expandedAgents.delete(block.agentId);
    else expandedAgents.add(block.agentId);
    setExpanded(!expanded);
  }

  // The head begins where the card does.
  const measure: HelperMeasure = (report) =>
    card.current?.measureInWindow((_x, y, _width, height) => report(y, y + height));

  return (
    <View ref={card} style={[cardStyles.card, styles.card, { backgroundColor: tokens.card }]}>
      <Pressable
        {...actionProps}
        accessibilityRole="button"
        accessibilityState={{ expanded }}
        {...ariaState("button", { expanded })}
        onPress={() => (onHelperToggle ? onHelperToggle(measure, toggle, !expanded) : toggle())}
        android_ripple={androidRipple(withAlpha(tokens.foreground, 0.12))}
        style={[cardStyles.texts, styles.head, pressShape]}
      >
        <View style={cardStyles.titleRow}>
          <CardTitle>{displayName(block.name, t("subagent"))}</CardTitle>
          <CardStatus tone={status.tone}>{status.text}</CardStatus>
          <TurningChevron isTurned={expanded} color={tokens.mutedForeground} />
        </View>
        <CardNote numberOfLines={expanded ? undefined : 1}>{block.task}</CardNote>
      </Pressable>
      {expanded && findings ? (
        <View style={styles.body}>
          <ChatMarkdown
            palette={tokens}
            colorScheme={colorScheme}
            streaming={block.status === "running"}
          >
            {findings}
          </ChatMarkdown>
        </View>
      ) : null}
    </View>
  );
}

function TurningChevron({ isTurned, color }: { isTurned: boolean; color: string }) {
  const duration = useReducedMotion() ? 0 : 150;
  const turn = useAnimatedStyle(() => ({
    transform: [{ rotate: withTiming(isTurned ? "180deg" : "0deg", { duration }) }],
  }));
  return (
    <Animated.View style={turn}>
      <NativeSymbol ios="chevron.down" android="chevron-down" size={12} color={color} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  card: { padding: 0, gap: 0 },
  head: { minHeight: 44, paddingHorizontal: 16, paddingVertical: 14, borderRadius: 18 },
  body: { paddingHorizontal: 16, paddingBottom: 14 },
});
