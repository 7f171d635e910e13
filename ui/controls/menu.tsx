import { cloneElement, type ReactElement, useState } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { MenuView } from "#platform/controls/menu.tsx";
import { useMobileTokens, useResolvedAppearance } from "../theme/appearance.ts";
import { MenuPickerRow } from "./menu-picker-row.tsx";

export interface MenuChoice<Key extends string = string> {
  key: Key;
  label: string;
}

export interface MenuPickerMenuProps<Key extends string = string> {
  label: string;
  choices: readonly MenuChoice<Key>[];
  /** The key of the choice that has the check mark. */
  value?: Key | null;
  onChange: (key: Key) => void;
  disabled?: boolean;
  /** The row that opens the menu. */
  children: ReactElement<{ style?: StyleProp<ViewStyle> }>;
}

const prefix = "choice:";

export function MenuPickerMenu<Key extends string>(props: MenuPickerMenuProps<Key>) {
  const { label, choices, value, onChange, disabled = false, children } = props;
  const appearance = useResolvedAppearance();
  const [width, setWidth] = useState<number>();

  function choose(id: string) {
    const choice = choices.find(({ key }) => prefix + key === id);
    if (choice && !disabled) onChange(choice.key);
  }

  return (
    <View
      aria-disabled={disabled}
      pointerEvents={disabled ? "none" : "auto"}
      // In a browser a screen behind another one measures nothing.
      onLayout={({ nativeEvent: { layout } }) => layout.width > 0 && setWidth(layout.width)}
    >
      <MenuView
        title={label}
        colorScheme={appearance}
        onPressAction={({ nativeEvent }) => choose(nativeEvent.event)}
        actions={choices.map((choice) => ({
          id: prefix + choice.key,
          title: choice.label,
          state: choice.key === value ? "on" : "off",
          attributes: { disabled },
        }))}
      >
        {cloneElement(children, {
          // Where the menu's anchor is as small as what it holds, the row must say its width.
          style: [children.props.style, { width, alignSelf: "stretch" }],
        })}
      </MenuView>
    </View>
  );
}

export interface MenuPickerProps<Key extends string = string> {
  label: string;
  choices: readonly MenuChoice<Key>[];
  value?: Key | null;
  onChange: (key: Key) => void;
  /** Makes the row a plain button that opens no menu. */
  onPress?: () => void;
  divider?: boolean;
  /** For places with a padding of their own. */
  plain?: boolean;
  showLabel?: boolean;
}

/** A row that shows a value and lets choose another one from a short list. */
export function MenuPicker<Key extends string>(props: MenuPickerProps<Key>) {
  const { label, choices, value, onChange, onPress, divider = false } = props;
  const { border } = useMobileTokens();
  const shown = choices.find(({ key }) => key === value) ?? choices[0];
  const line = divider && { borderColor: border, borderTopWidth: StyleSheet.hairlineWidth };
  const look = {
    label,
    value: shown?.label ?? "",
    plain: props.plain ?? false,
    showLabel: props.showLabel ?? true,
  };
  if (onPress) return <MenuPickerRow {...look} onPress={onPress} style={line} />;
  return (
    <View style={line}>
      <MenuPickerMenu label={label} choices={choices} value={value} onChange={onChange}>
        <MenuPickerRow {...look} />
      </MenuPickerMenu>
    </View>
  );
}
