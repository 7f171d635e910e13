/*
 * Draws a line that says which bot messaged which, and opens the handed-over text under it on a
 * press. The names are looked up among the members and put into one label, which is both the
 * visible line and the core of what a screen reader hears. The caller's action props are spread
 * first on the pressable, so the role, label and press given here win over any of the same name.
 */
import { useState } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { useI18n } from "#i18n/t.ts";
import { memberName } from "#shared/composer/group-targets.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { ChatMarkdown } from "../markdown/chat-markdown.tsx";
import type { MessageBubbleProps } from "../types.ts";
import { bubbleStyles } from "./bubble-styles.ts";

export interface AgentEventLabelProps extends Pick<MessageBubbleProps, "members" | "actionProps"> {
  handoff: MessageBlockOf<"handoff">;
}

/** One bot hands over to another. What it said shows on a press. */
export function AgentEventLabel({ handoff, members, actionProps }: AgentEventLabelProps) {
  const { t } = useI18n();
  const tokens = useMobileTokens();
  const colorScheme = useResolvedAppearance();
  // The panel needs this flag and a text, so a handoff with an empty text shows its line alone.
  const [expanded, setExpanded] = useState(false);
  // A bot that has no name among the members is called "bot", so the line stays a whole sentence:
  // with neither name found it reads "bot messaged bot".
  const from = memberName(members, handoff.fromBotId) ?? t("bot");
  const to = memberName(members, handoff.toBotId) ?? t("bot");
  const label = t("{from} messaged {to}", { from, to });
  const color = tokens.mutedForeground;
  return (
    <View style={bubbleStyles.fullWidth}>
      <Pressable
        {...actionProps}
        accessibilityRole="button"
        accessibilityLabel={expanded ? t("Hide {label}", { label }) : t("Show {label}", { label })}
        accessibilityState={{ expanded }}
        {...ariaState("button", { expanded })}
        onPress={() => setExpanded(!expanded)}
        hitSlop={8}
        style={styles.line}
      >
        <NativeSymbol android="swap-horizontal" size={12} color={color} />
        <Text style={[bubbleStyles.event, { color }]}>{label}</Text>
      </Pressable>
      {expanded && handoff.text ? (
        <View style={[styles.detail, { backgroundColor: tokens.card }]}>
          <ChatMarkdown palette={tokens} colorScheme={colorScheme}>
            {handoff.text}
          </ChatMarkdown>
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  line: {
    minHeight: 28,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 6,
    borderRadius: 10,
  },
  detail: { padding: 14, borderRadius: 14, borderCurve: "continuous" },
});
