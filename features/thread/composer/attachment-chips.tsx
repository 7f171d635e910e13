import { ActivityIndicator, StyleSheet, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { Picture } from "#platform/media/picture.tsx";
import { showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { type Colors, useMobileTokens, useThemedStyles } from "#ui/theme/appearance.ts";
import { RemoveChipButton } from "./remove-chip-button.tsx";
import type { PendingAttachment } from "./types.ts";

export type ChipAttachment = Pick<PendingAttachment, "id" | "name" | "previewUri" | "reading">;

interface AttachmentChipsProps {
  attachments: readonly ChipAttachment[];
  onRemove: (id: string) => void;
}

/** The files that go with the next message. */
export function AttachmentChips({ attachments, onRemove }: AttachmentChipsProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      {attachments.map((attachment) => (
        <AttachmentChip
          key={attachment.id}
          {...attachment}
          onRemove={() => onRemove(attachment.id)}
        />
      ))}
    </View>
  );
}

interface AttachmentChipProps extends ChipAttachment {
  onRemove: () => void;
}

function AttachmentChip({ name, previewUri, reading, onRemove }: AttachmentChipProps) {
  const { t } = useI18n();
  const isBusy = reading !== undefined;
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.chip} aria-busy={isBusy}>
      <ChipPicture previewUri={previewUri} isBusy={isBusy} />
      <Text numberOfLines={1} style={styles.name}>
        {showHiddenCharacters(name)}
      </Text>
      <RemoveChipButton label={t("Remove {name}", { name })} onPress={onRemove} />
    </View>
  );
}

function ChipPicture({ previewUri, isBusy }: { previewUri?: string; isBusy: boolean }) {
  const { t } = useI18n();
  const { mutedForeground: color } = useMobileTokens();
  const styles = useThemedStyles(createStyles);
  if (isBusy) {
    const label = t("Loading…");
    return <ActivityIndicator aria-label={label} size="small" color={color} style={styles.busy} />;
  }
  if (!previewUri) return <NativeSymbol ios="paperclip" android="attach" size={16} color={color} />;
  return (
    <View style={styles.preview}>
      <Picture source={previewUri} size={28} fit="cover" onError={() => {}} />
    </View>
  );
}

const createStyles = (native: Colors) =>
  StyleSheet.create({
    row: { marginTop: 12, flexDirection: "row", flexWrap: "wrap", gap: 8 },
    chip: {
      minHeight: 36,
      paddingHorizontal: 10,
      paddingVertical: 4,
      flexDirection: "row",
      alignItems: "center",
      gap: 8,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: native.separator,
      borderRadius: 18,
      backgroundColor: native.groupedCell,
    },
    busy: { width: 28, height: 28 },
    preview: { borderRadius: 6, overflow: "hidden" },
    name: { maxWidth: 140, fontSize: 14, color: native.label },
  });
