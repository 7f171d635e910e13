/*
 * Supplies the two pieces of a reply bar: what is being answered, and the button that calls it
 * off. Neither keeps state. The preview returns its thumbnail and words without a container, so
 * whoever renders it must lay them out in a row, and the dismiss button merely reports the press
 * to its caller.
 */
import { Pressable, StyleSheet, Text, View } from "react-native";
import { ReplyThumbnail } from "#features/messages/artifacts/reply-thumbnail.tsx";
import { useI18n } from "#i18n/t.ts";
import { textField } from "#platform/input/text-field.ts";
import { type ReplyAttachment, replyLabel } from "#shared/thread/replies.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

export interface ComposerReplyPreviewProps {
  author: string;
  /** The chosen part of the message. */
  quote: string | null;
  /** The message as one line. */
  text: string;
  attachment?: ReplyAttachment | undefined;
  threadTarget?: ThreadTarget | undefined;
}

export function ComposerReplyPreview({
  author,
  quote,
  text,
  attachment,
  threadTarget,
}: ComposerReplyPreviewProps) {
  const { t } = useI18n();
  const { foreground, mutedForeground } = useMobileTokens();
  // Translated here, because `replyLabel` takes finished words. It gets the quote and the text as
  // well, and a null quote is passed on as undefined.
  const labels = { photo: t("Photo"), attachment: t("Attachment") };
  return (
    <>
      <ReplyThumbnail attachment={attachment} threadTarget={threadTarget} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={[styles.author, { color: mutedForeground }]}>
          {author}
        </Text>
        <Text numberOfLines={1} style={[styles.label, { color: foreground }]}>
          {replyLabel(quote ?? undefined, text, attachment, labels)}
        </Text>
      </View>
    </>
  );
}

/**
 * The symbol measures 20 points, and the slop of 8 on each side makes 36 of it to touch. Pressing
 * it must not take the focus from the text field, or the keyboard would close in the middle of a
 * draft.
 */
export function ReplyDismissButton({ onPress }: { onPress: () => void }) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t("Cancel reply")}
      hitSlop={8}
      onPress={onPress}
      {...textField.keepsFocus}
    >
      <NativeSymbol
        ios="xmark.circle.fill"
        android="close-circle"
        size={20}
        color={mutedForeground}
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  // As wide as its words, so that a line of another writing direction stays at the same edge.
  words: { flex: 1, alignItems: "flex-start" },
  author: { fontSize: 12 },
  label: { fontSize: 13 },
});
