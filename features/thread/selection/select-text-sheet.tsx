import { Text } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { TextSheet } from "./text-sheet.tsx";

export interface SelectTextSheetProps {
  /** Null while the sheet is closed. */
  text: string | null;
  onClose: () => void;
}

/** A long press on a bubble opens its menu, so a stretch of its text is selected here. */
export function SelectTextSheet({ text, onClose }: SelectTextSheetProps) {
  const { t } = useI18n();
  const { foreground } = useMobileTokens();
  if (text === null) return null;
  return (
    <TextSheet
      label={t("Select text")}
      trailing={<NativeActionButton label={t("Done")} fill={false} onPress={onClose} />}
      onClose={onClose}
    >
      <Text selectable style={[typeScale.body, { color: foreground }]}>
        {text}
      </Text>
    </TextSheet>
  );
}
