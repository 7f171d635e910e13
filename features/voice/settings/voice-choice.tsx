/*
 * Draws a settings row as a choice: a selected one ends in a checkmark, a disabled one is dimmed,
 * and both states are passed to accessibility.
 */
import { Checkmark } from "#ui/controls/symbol.tsx";
import { SettingsRow, type SettingsRowProps } from "#ui/settings/settings-row.tsx";

interface VoiceChoiceProps extends Pick<SettingsRowProps, "title" | "detail" | "onPress"> {
  selected: boolean;
  disabled: boolean;
}

/** A provider or a voice that can be chosen. */
export const VoiceChoice = ({ selected, disabled, ...row }: VoiceChoiceProps) => (
  <SettingsRow
    {...row}
    disabled={disabled}
    dimmed={disabled}
    accessibilityState={{ selected, disabled }}
    endSymbol={selected ? <Checkmark /> : null}
  />
);
