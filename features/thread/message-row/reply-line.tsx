/*
 * Draws a single line above a reply that tells what it answers, and jumps to that message on a
 * press. The words come from repliedText, which draws on the quote, the preview, the loaded text
 * and the attachment. There are three outcomes: nothing for a message that isn't a reply, a plain
 * note when the original can't be reached, and otherwise a button.
 */
import { memo } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
import type { ReplyPreview } from "#contract/messages/message.ts";
import { ReplyThumbnail } from "#features/messages/artifacts/reply-thumbnail.tsx";
import { type Translate, useI18n } from "#i18n/t.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { replyLabel } from "#shared/thread/replies.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { NameFirst } from "#ui/texts/name-first.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

export interface ReplyLineProps {
  targetId?: string | undefined;
  quote?: string | null | undefined;
  /** Null when the message is gone, absent when nobody said what it was. */
  preview?: ReplyPreview | null | undefined;
  author?: string | undefined;
  /** What the message says, as far as it is loaded. */
  fallbackText?: string | undefined;
  /** Where the attachment of the message lies. */
  threadTarget: ThreadTarget;
  onJump: (messageId: string) => void;
}

/** The message that is replied to, with its author. */
export function repliedText(
  {
    quote,
    preview,
    author,
    fallbackText,
  }: Pick<ReplyLineProps, "quote" | "preview" | "author" | "fallbackText">,
  t: Translate,
): string {
  const attachment = preview?.attachment;
  // An empty preview text counts as none. The loaded text steps in just when there is no
  // attachment either: a preview with a photo and no text gives undefined here, so replyLabel gets
  // the attachment and no text beside it.
  const text = preview?.text || (attachment ? undefined : fallbackText);
  const labels = { photo: t("Photo"), attachment: t("Attachment") };
  return `${author}: ${replyLabel(quote ?? undefined, text, attachment, labels)}`;
}

/** Above a message: the one that it replies to, which a press leads to. */
export const ReplyLine = memo(function ReplyLine(props: ReplyLineProps) {
  const { targetId, quote, preview, author, onJump } = props;
  const { mutedForeground: color } = useMobileTokens();
  const { t } = useI18n();
  // An empty quote still marks a reply, since this asks for null or undefined and not for falsy.
  if (!targetId && quote == null) return null;
  // A preview of null ends here, while an undefined one goes on to the button. The check also
  // narrows targetId to a string for onJump.
  if (!targetId || preview === null) {
    return (
      <View style={styles.line}>
        <Text numberOfLines={1} selectable={false} style={[styles.text, { color }]}>
          {t("Original message unavailable")}
        </Text>
      </View>
    );
  }

  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onJump(targetId)}
      hitSlop={{ top: 14, bottom: 8 }}
      {...textPressLook}
      style={styles.line}
    >
      <NativeSymbol android="arrow-undo" size={12} color={color} />
      <ReplyThumbnail attachment={preview?.attachment} threadTarget={props.threadTarget} />
      <Text numberOfLines={1} selectable={false} style={[styles.text, { color }]}>
        <NameFirst name={author}>{repliedText(props, t)}</NameFirst>
      </Text>
    </Pressable>
  );
});

const styles = StyleSheet.create({
  line: {
    maxWidth: "100%",
    flexDirection: "row",
    alignItems: "center",
    gap: 4,
    paddingBottom: 6,
  },
  text: { ...typeScale.footnote, flexShrink: 1 },
});
