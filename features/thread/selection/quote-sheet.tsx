import { useLayoutEffect, useRef, useState } from "react";
import { StyleSheet, TextInput, type TextInputInstance } from "react-native";
import { truncateReplyQuote } from "#contract/messages/reply-quote.ts";
import { quotableMessageSegments } from "#features/messages/presentation/quotable-text.ts";
import { useI18n } from "#i18n/t.ts";
import { textField } from "#platform/input/text-field.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { PageSheet } from "#ui/controls/page-sheet.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

export interface QuoteSheetProps {
  message: Pick<LoadedMessage, "role" | "blocks">;
  onCancel: () => void;
  onQuote: (quote: string) => void;
}

/** Lets the user select the stretch of a message that their reply is about. */
export function QuoteSheet({ message, onCancel, onQuote }: QuoteSheetProps) {
  const { t } = useI18n();
  const [stretch, setStretch] = useState("");
  const [edits, setEdits] = useState(0);
  const quote = truncateReplyQuote(stretch.trim());
  return (
    <PageSheet
      label={t("Quote")}
      cancel={{ onPress: onCancel }}
      action={{ label: t("Quote"), onPress: () => onQuote(quote), disabled: quote === "" }}
      onRequestClose={onCancel}
    >
      {quotableMessageSegments(message.role, message.blocks).map((segment, index) => (
        <Segment
          // A field that was typed in is made anew, with the message's own text.
          key={`${index}:${edits}`}
          // A browser's field drops carriage returns, which would shift the selection.
          text={segment.replace(/\r\n?/g, "\n")}
          onSelect={setStretch}
          onEdit={() => setEdits(edits + 1)}
        />
      ))}
    </PageSheet>
  );
}

interface SegmentProps {
  text: string;
  onSelect: (stretch: string) => void;
  onEdit: () => void;
}

/** A field, since only that tells what is selected, and on Android only while it is editable. */
function Segment({ text, onSelect, onEdit }: SegmentProps) {
  const { t } = useI18n();
  const { foreground } = useMobileTokens();
  const field = useRef<TextInputInstance>(null);
  useLayoutEffect(() => textField.fitHeight(field.current), []);
  return (
    <TextInput
      ref={field}
      aria-label={t("Select text")}
      defaultValue={text}
      multiline
      scrollEnabled={false}
      inputMode="none"
      showSoftInputOnFocus={false}
      autoCorrect={false}
      spellCheck={false}
      onChangeText={onEdit}
      onSelectionChange={({ nativeEvent: { selection } }) => {
        // The press on "Quote" may collapse the selection before it arrives.
        if (selection.start !== selection.end)
          onSelect(text.substring(selection.start, selection.end));
      }}
      style={[styles.segment, textField.growing(0), { color: foreground }]}
    />
  );
}

const styles = StyleSheet.create({
  segment: { ...typeScale.body, paddingHorizontal: 0, textAlignVertical: "top" },
});
