import { useRef, useState } from "react";
import { View } from "react-native";
import { type MenuAction, type MenuHandle, MenuView } from "#platform/controls/menu.tsx";
import { type MenuChoice, MenuPickerMenu } from "../controls/menu.tsx";
import { NativeSymbol } from "../controls/symbol.tsx";
import { useMobileTokens, useResolvedAppearance } from "../theme/appearance.ts";
import { SettingsRow, type SettingsRowProps } from "./settings-row.tsx";

/** The menu around such a row takes the presses, so the row only has to say that it is a button. */
const asMenuAnchor = { accessible: true, accessibilityRole: "button", tabIndex: 0 } as const;

export interface MenuRowAction extends Omit<MenuAction, "id" | "subactions"> {
  onPress: () => void;
}

interface MenuRowProps extends SettingsRowProps {
  actions: MenuRowAction[];
}

/** A row with a menu of actions. A tap opens it; a long press does where the row has `onPress`. */
export function MenuRow({ actions, ...row }: MenuRowProps) {
  const appearance = useResolvedAppearance();
  // On a phone the menu's anchor is as small as what it holds, so the row must say its width.
  const [width, setWidth] = useState<number>();
  const menu = useRef<MenuHandle>(null);
  const choose = (id: string) => actions[Number(id)]?.onPress();
  const withLongPress: Partial<SettingsRowProps> = {
    onLongPress: () => menu.current?.show(),
    accessibilityActions: actions.map(({ title }, index) => ({ name: `${index}`, label: title })),
    onAccessibilityAction: ({ nativeEvent }) => choose(nativeEvent.actionName),
  };
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      <MenuView
        ref={menu}
        title={row.title}
        colorScheme={appearance}
        shouldOpenOnLongPress={row.onPress !== undefined}
        actions={actions.map(({ onPress, ...action }, index) => ({ ...action, id: `${index}` }))}
        onPressAction={({ nativeEvent }) => choose(nativeEvent.event)}
      >
        <SettingsRow {...(row.onPress ? withLongPress : asMenuAnchor)} {...row} style={{ width }} />
      </MenuView>
    </View>
  );
}

interface ChoiceRowProps<Key extends string> extends Pick<SettingsRowProps, "detail" | "dimmed"> {
  label: string;
  choices: readonly MenuChoice<Key>[];
  /** Before a choice the row shows no value. */
  value: Key | null | undefined;
  onChange: (key: Key) => void;
  disabled?: boolean;
}

/** A row that shows the chosen one of a few values and opens a menu of them. */
export function ChoiceRow<Key extends string>({ detail, dimmed, ...menu }: ChoiceRowProps<Key>) {
  const { faintForeground } = useMobileTokens();
  const chosen = menu.choices.find(({ key }) => key === menu.value)?.label;
  return (
    <MenuPickerMenu {...menu}>
      <SettingsRow
        {...asMenuAnchor}
        title={menu.label}
        detail={detail}
        value={chosen}
        dimmed={dimmed}
        accessibilityLabel={menu.label}
        accessibilityValue={{ text: chosen }}
        accessibilityHint={detail ?? undefined}
        accessibilityState={{ disabled: menu.disabled }}
        endSymbol={
          <NativeSymbol
            ios="chevron.up.chevron.down"
            android="chevron-expand"
            size={14}
            color={faintForeground}
          />
        }
      />
    </MenuPickerMenu>
  );
}
