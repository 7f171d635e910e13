import { Text } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { PageSheet } from "#ui/controls/page-sheet.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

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
    <PageSheet
      label={t("Select text")}
      action={{ label: t("Done"), onPress: onClose }}
      onRequestClose={onClose}
    >
      <Text selectable style={[typeScale.body, { color: foreground }]}>
        {text}
      </Text>
    </PageSheet>
  );
}
