import { memo } from "react";
import { StyleSheet, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import type { ModelChoice } from "#shared/models/choices.ts";
import { Checkmark } from "#ui/controls/symbol.tsx";
import { SettingsLabel } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { createSettingsStyles } from "#ui/settings/settings-styles.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import type { PickerLine } from "./picker-lines.ts";
import { TextOnlyMark } from "./text-only-mark.tsx";
import { SECTION_GAP } from "./use-line-places.ts";

interface PickerRowProps {
  line: PickerLine;
  isSelected: boolean;
  onSelect: (choice: ModelChoice) => void;
  onHeight: (line: PickerLine, height: number) => void;
}

/** The list is virtual, so each row draws its own slice of the section's card. */
export const PickerRow = memo(function PickerRow(props: PickerRowProps) {
  const { line, isSelected, onSelect, onHeight } = props;
  const { choice, heading, isFirst, isLast, connects } = line;
  const { t } = useI18n();
  const settings = useThemedStyles(createSettingsStyles);
  const isTextOnly = choice.images === false;
  return (
    <View
      onLayout={({ nativeEvent }) => onHeight(line, nativeEvent.layout.height)}
      style={[settings.group, isLast && styles.last]}
    >
      {heading ? <SettingsLabel>{heading}</SettingsLabel> : null}
      <View style={[settings.card, !isFirst && styles.openTop, !isLast && styles.openBottom]}>
        {isFirst ? null : <View style={settings.separator} />}
        <SettingsRow
          title={choice.title}
          detail={choice.detail}
          value={connects ? t("Connect") : undefined}
          chevron={connects}
          trailing={isTextOnly ? <TextOnlyMark /> : null}
          endSymbol={isSelected ? <Checkmark /> : null}
          accessibilityLabel={choice.label}
          accessibilityHint={isTextOnly ? t("Can't read images") : undefined}
          accessibilityState={{ selected: isSelected }}
          onPress={() => onSelect(choice)}
        />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  last: { paddingBottom: SECTION_GAP },
  openTop: { borderTopLeftRadius: 0, borderTopRightRadius: 0 },
  openBottom: { borderBottomLeftRadius: 0, borderBottomRightRadius: 0 },
});
