/*
 * Draws a one-line chip for a message between two bots. Both kinds of block are first brought into
 * one shape, then peerChipPress decides what a press does. That single decision also sets the
 * button role, the tab stop, the cursor and the arrow, so they can't disagree. A chip without a
 * press keeps the message's own actions.
 */
import { Pressable, StyleSheet, Text } from "react-native";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { type Translate, useI18n } from "#i18n/t.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import type { DesignTokens } from "#ui/theme/tokens.ts";
import { botLook } from "../presentation/bot-look.ts";
import type { MessageBubbleProps } from "../types.ts";
import { bubbleStyles } from "./bubble-styles.ts";
import { peerChipPress } from "./peer-chip-press.ts";

export interface PeerChipProps extends Pick<
  MessageBubbleProps,
  | "message"
  | "botId"
  | "groupId"
  | "bots"
  | "members"
  | "peerReplies"
  | "actionProps"
  | "onTogglePeerReplies"
  | "onOpenPeerChat"
> {
  block: MessageBlockOf<"bot_message_sent" | "bot_message_received">;
  tokens: DesignTokens;
}

/**
 * The peer is the receiver of a sent message and the sender of a received one. An empty name falls
 * back to the translated "Bot", so the label is never left without one.
 */
function peerOf(block: PeerChipProps["block"], t: Translate) {
  const sent = block.kind === "bot_message_sent";
  const peerBotId = sent ? block.toBotId : block.fromBotId;
  const peerBotName = (sent ? block.toBotName : block.fromBotName) || t("Bot");
  const label = sent
    ? t("Messaged {peer}", { peer: peerBotName })
    : t("Message from {peer}", { peer: peerBotName });
  return { sent, peerBotId, peerBotName, label };
}

/** A message between the thread's bot and another one. */
export function PeerChip(props: PeerChipProps) {
  const { t } = useI18n();
  const { message, botId, groupId, bots, members, tokens, actionProps } = props;
  const { sent, peerBotId, peerBotName, label } = peerOf(props.block, t);
  const { color, avatarSet } = botLook(bots, members, peerBotId);
  // Replies are dropped for a sent message, so its chip can open a chat but has nothing to fold.
  const replies = sent ? undefined : props.peerReplies;
  // A group has no single bot of its own, which rules out "open" there. Elsewhere, bot "a" with
  // peer "b" gives "open", and "a" with "a" gives nothing.
  const threadBotId = groupId ? undefined : botId;
  const press = peerChipPress({ sent, replies, threadBotId, peerBotId });
  // Has three values: undefined without replies, which keeps the plain label and claims no
  // expanded state, and otherwise true for "Hide" or false for "Show".
  const expanded = replies && replies === "expanded";
  const state = { expanded };

  function open() {
    if (press === "toggle") props.onTogglePeerReplies(message.id);
    else if (press === "open") props.onOpenPeerChat({ peerBotId, peerBotName });
  }

  // The actions are spread first, so the role, the press and the label set after them win over
  // entries of the same name.
  return (
    <Pressable
      {...actionProps}
      {...(press && { accessibilityRole: "button" as const, onPress: open })}
      accessibilityLabel={
        expanded === undefined ? label : t(expanded ? "Hide {label}" : "Show {label}", { label })
      }
      accessibilityState={state}
      {...ariaState("button", state)}
      tabIndex={press ? 0 : -1}
      hitSlop={8}
      style={[styles.chip, !press && styles.still]}
    >
      <BotAvatar
        color={color ?? tokens.mutedForeground}
        avatarSet={avatarSet}
        identity={peerBotId}
        size={16}
      />
      <Text
        numberOfLines={1}
        style={[bubbleStyles.event, styles.label, { color: tokens.mutedForeground }]}
      >
        {label}
      </Text>
      {press ? (
        <NativeSymbol
          android={expanded ? "chevron-down" : "chevron-forward"}
          size={12}
          color={tokens.mutedForeground}
        />
      ) : null}
    </Pressable>
  );
}

/**
 * The label may shrink, so a long name is cut off within the row and doesn't push the arrow out.
 */
const styles = StyleSheet.create({
  chip: {
    width: "100%",
    minHeight: 28,
    flexDirection: "row",
    alignItems: "center",
    gap: 6,
    borderRadius: 10,
  },
  still: { cursor: "auto" },
  label: { flexShrink: 1 },
});
