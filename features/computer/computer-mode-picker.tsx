import { StyleSheet, Text, View } from "react-native";
import { BOT_COMPUTER_MODES, type ComputerMode } from "#contract/bots/bot.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeSegmentedControl } from "#ui/controls/segmented.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

export interface ComputerModePickerProps {
  /** No segment is selected until the mode is known. */
  value: ComputerMode | null | undefined;
  onChange: (mode: ComputerMode) => void;
  disabled?: boolean;
  /** The bare control, for a settings group that has a heading of its own. */
  plain?: boolean;
}

/** Chooses between the space's shared computer and one of the bot's own. */
export function ComputerModePicker({ value, onChange, disabled, plain }: ComputerModePickerProps) {
  const { t } = useI18n();
  const { card, foreground } = useMobileTokens();
  const labels = { team: t("Team"), dedicated: t("Private") };
  const control = (
    <NativeSegmentedControl
      accessibilityLabel={t("Computer")}
      options={BOT_COMPUTER_MODES.map((mode) => ({ value: mode, label: labels[mode] }))}
      value={value ?? undefined}
      disabled={disabled}
      onChange={onChange}
    />
  );
  if (plain) return control;
  return (
    <View style={[styles.card, { backgroundColor: card }]}>
      <Text role="heading" aria-level={2} style={[typeScale.cardTitle, { color: foreground }]}>
        {t("Computer")}
      </Text>
      {control}
    </View>
  );
}

const styles = StyleSheet.create({ card: { gap: 12, padding: 16, borderRadius: 16 } });
