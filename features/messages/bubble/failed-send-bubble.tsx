/*
 * Shows an unsent message as a bubble with a status line beneath it. A tap retries at once, or
 * opens the options where a choice is needed; a long press or the context menu opens them too. The
 * status and the buttons come from the failed-send-options module, which leaves the gestures and
 * the look to this one. While a message has only just begun to send, `useQuickness` keeps the
 * status out of sight.
 */
import { memo, useEffect, useState } from "react";
import { Image, Pressable, StyleSheet, Text, View } from "react-native";
import type { UnsentSend } from "#client/outbox/unsent-send.ts";
import { useI18n } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { contextMenu } from "#platform/input/context-menu.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { type DesignTokens, typeScale } from "#ui/theme/tokens.ts";
import { withUserBubble } from "../context.ts";
import type { UserBubbleColors } from "../types.ts";
import { bubbleStyles } from "./bubble-styles.ts";
import {
  type FailedSend,
  failedSendOptions,
  failedSendStatus,
  isRetryable,
  needsChoice,
} from "./failed-send-options.ts";

export interface FailedSendBubbleProps extends FailedSend {
  userBubble?: UserBubbleColors | undefined;
}

/** A message that the server has not accepted yet, and what can be done about it. */
export const FailedSendBubble = memo(function FailedSendBubble(props: FailedSendBubbleProps) {
  const { t } = useI18n();
  const { attempt, isNextInLine, onRetry, userBubble } = props;
  const { displayText, attachments } = attempt.payload;
  const tokens = withUserBubble(useMobileTokens(), userBubble);
  // A pending entry can't be pressed at all: it has no tap, no long press, no hint and no context
  // menu.
  const isPressable = attempt.state !== "pending";
  // The next in line counts as sending and looks calm, without the alert icon, yet it can still be
  // pressed for its options.
  const isSending = isNextInLine || !isPressable;
  const isQuick = useQuickness(isSending);
  const status = failedSendStatus(props, t);
  const names = attachments.map(({ name }) => name);
  // This is what a screen reader hears before the status. The text "hi" with a file "a.png" that
  // wasn't sent reads "hi, a.png. Not sent"; with no content the status stands alone.
  const content = [displayText, ...names, ...(attempt.missing ?? [])].filter(Boolean).join(", ");
  const statusColor = isSending ? tokens.mutedForeground : tokens.destructive;

  // The gesture matters to the buttons: for a picture that needs confirmation, a tap offers Try
  // Again where a long press offers Delete.
  function showOptions(gesture: "tap" | "long press") {
    const { message, buttons } = failedSendOptions(props, gesture);
    showAlert(status, message, buttons, { cancelable: true });
  }

  function press() {
    // The choice is tested before the retry, so a tap doesn't resend an entry that waits for a
    // decision. An entry that meets neither test ignores the tap.
    if (isNextInLine || needsChoice(attempt)) showOptions("tap");
    else if (isRetryable(attempt)) onRetry(attempt);
  }

  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={content ? `${content}. ${status}` : status}
      accessibilityHint={isPressable ? t("Long press to delete") : undefined}
      accessibilityState={{ disabled: !isPressable }}
      disabled={!isPressable}
      onPress={press}
      onLongPress={() => showOptions("long press")}
      {...(isPressable && contextMenu(() => showOptions("long press")))}
      {...textPressLook}
      style={styles.row}
    >
      <UnsentContent attempt={attempt} tokens={tokens} isQuick={isQuick} />
      <View style={[styles.status, isQuick && styles.unseen]}>
        {isSending ? null : <NativeSymbol android="alert-circle" size={13} color={statusColor} />}
        <Text style={[styles.smallText, { color: statusColor }]}>{status}</Text>
      </View>
    </Pressable>
  );
});

/** Most messages leave in a moment, and then look from the first as they will from there on. */
const QUICK_MS = 500;

/**
 * True during the first 500 ms of sending. `isLate` is only ever set to true, so once a bubble has
 * been late, a further attempt in it shows its status from the start.
 */
function useQuickness(isSending: boolean): boolean {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    if (!isSending) return undefined;
    const timer = setTimeout(() => setLate(true), QUICK_MS);
    // Sending that ends after 200 ms stops the timer here, so `isLate` stays false and the next
    // attempt gets its full 500 ms.
    return () => clearTimeout(timer);
  }, [isSending]);
  return isSending && !isLate;
}

interface UnsentContentProps {
  attempt: UnsentSend;
  tokens: DesignTokens;
  isQuick: boolean;
}

function UnsentContent({ attempt, tokens, isQuick }: UnsentContentProps) {
  const { displayText, replyPreview, attachments } = attempt.payload;
  // These are finished texts such as "a.txt (empty file)" with no id of their own, so the list
  // below uses the index as key.
  const { missing = [] } = attempt;
  const color = tokens.chatUserForeground;
  return (
    <View
      style={[
        bubbleStyles.bubble,
        styles.bubble,
        { backgroundColor: tokens.chatUser, opacity: isQuick ? 1 : 0.8 },
      ]}
    >
      {replyPreview ? (
        <View style={[styles.reply, { borderColor: tokens.border }]}>
          <Text numberOfLines={3} style={[styles.smallText, { color }]}>
            {replyPreview}
          </Text>
        </View>
      ) : null}
      {displayText ? <Text style={[typeScale.body, { color }]}>{displayText}</Text> : null}
      {attachments.map(({ id, name, previewUri }) => (
        <View key={id} style={styles.attachment}>
          {previewUri ? <Image source={{ uri: previewUri }} style={styles.preview} /> : null}
          <Text style={[styles.smallText, { color }]}>{name}</Text>
        </View>
      ))}
      {missing.map((file, index) => (
        <Text key={index} style={[styles.smallText, { color }]}>
          {file}
        </Text>
      ))}
    </View>
  );
}

/**
 * `unseen` takes the status out of the layout as well as hiding it, so a quick message has no
 * empty line beneath it.
 */
const styles = StyleSheet.create({
  row: { alignSelf: "flex-end", alignItems: "flex-end", maxWidth: "90%", marginTop: 12, gap: 4 },
  bubble: { gap: 8 },
  reply: { borderStartWidth: 2, paddingStart: 8 },
  attachment: { gap: 4 },
  preview: { width: 180, height: 120, borderRadius: 12 },
  status: { flexDirection: "row", alignItems: "center", gap: 4 },
  unseen: { position: "absolute", opacity: 0 },
  smallText: { fontSize: 13, lineHeight: 17 },
});
