import { useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import {
  type MenuAction,
  type MenuHandle,
  type MenuProps,
  MenuView,
} from "#platform/controls/menu.tsx";
import { type MenuChoice, MenuPickerMenu } from "../controls/menu.tsx";
import { NativeSymbol } from "../controls/symbol.tsx";
import { useMobileTokens, useResolvedAppearance } from "../theme/appearance.ts";
import { SettingsRow, type SettingsRowProps } from "./settings-row.tsx";

/** The menu around such a row takes the presses, so the row only has to say that it is a button. */
const asMenuAnchor = { accessible: true, accessibilityRole: "button", tabIndex: 0 } as const;

export interface MenuRowAction extends Omit<MenuAction, "id" | "subactions"> {
  onPress: () => void;
}

export interface MenuRowSubmenu {
  title: string;
  /** A screen reader offers each by its `spokenTitle`, without the submenu around it. */
  subactions: (MenuRowAction & { spokenTitle: string })[];
}

interface MenuRowProps extends SettingsRowProps {
  actions: (MenuRowAction | MenuRowSubmenu)[];
  /** Names a button at the row's end that opens the menu, for actions that have no other way. */
  menuButtonLabel?: string;
}

/** A row with a menu of actions. A tap opens it; a long press does where the row has `onPress`. */
export function MenuRow({ actions, menuButtonLabel, ...row }: MenuRowProps) {
  const appearance = useResolvedAppearance();
  const { mutedForeground } = useMobileTokens();
  // On a phone the menu's anchor is as small as what it holds, so the row must say its width. In a
  // browser a screen behind another one measures nothing.
  const [width, setWidth] = useState<number>();
  const menu = useRef<MenuHandle>(null);
  const leaves = actions.flatMap((action) =>
    "subactions" in action ? action.subactions : [{ ...action, spokenTitle: action.title }],
  );
  const choose = (id: string) => leaves[Number(id)]?.onPress();
  const withLongPress: Partial<SettingsRowProps> = {
    onLongPress: () => menu.current?.show(),
    accessibilityActions: leaves.map(({ spokenTitle }, at) => ({
      name: `${at}`,
      label: spokenTitle,
    })),
    onAccessibilityAction: ({ nativeEvent }) => choose(nativeEvent.actionName),
  };
  const menuProps: Omit<MenuProps, "children"> = {
    title: row.title,
    colorScheme: appearance,
    actions: numbered(actions),
    onPressAction: ({ nativeEvent }) => choose(nativeEvent.event),
  };
  return (
    <View onLayout={({ nativeEvent: { layout } }) => layout.width > 0 && setWidth(layout.width)}>
      <MenuView {...menuProps} ref={menu} shouldOpenOnLongPress={row.onPress !== undefined}>
        <SettingsRow
          {...(row.onPress ? withLongPress : asMenuAnchor)}
          {...row}
          style={[{ width }, menuButtonLabel !== undefined && styles.besideButton]}
        />
      </MenuView>
      {menuButtonLabel === undefined ? null : (
        <MenuView {...menuProps} style={styles.buttonPlace}>
          <View {...asMenuAnchor} aria-label={menuButtonLabel} style={styles.button}>
            <NativeSymbol android="ellipsis-horizontal" color={mutedForeground} />
          </View>
        </MenuView>
      )}
    </View>
  );
}

/** The id of an action is its place among all that can be chosen, those of submenus included. */
function numbered(actions: MenuRowProps["actions"]): MenuAction[] {
  let count = 0;
  const entry = ({ onPress, ...action }: MenuRowAction) => ({ ...action, id: `${count++}` });
  return actions.map((action) =>
    "subactions" in action
      ? { title: action.title, subactions: action.subactions.map(entry) }
      : entry(action),
  );
}

interface ChoiceRowProps<Key extends string> extends Pick<SettingsRowProps, "detail" | "dimmed"> {
  label: string;
  choices: readonly MenuChoice<Key>[];
  /** Before a choice the row shows no value. */
  value: Key | null | undefined;
  onChange: (key: Key) => void;
  disabled?: boolean;
  /** False under a heading that says the same: the value then has the whole row. */
  showLabel?: boolean;
}

/** A row that shows the chosen one of a few values and opens a menu of them. */
export function ChoiceRow<Key extends string>(props: ChoiceRowProps<Key>) {
  const { detail, dimmed, showLabel = true, ...menu } = props;
  const { faintForeground } = useMobileTokens();
  const chosen = menu.choices.find(({ key }) => key === menu.value)?.label;
  return (
    <MenuPickerMenu {...menu}>
      <SettingsRow
        {...asMenuAnchor}
        title={showLabel ? menu.label : (chosen ?? menu.label)}
        detail={detail}
        value={showLabel ? chosen : null}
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

const styles = StyleSheet.create({
  besideButton: { paddingEnd: 52 },
  buttonPlace: { position: "absolute", top: 0, bottom: 0, end: 4, justifyContent: "center" },
  button: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: "center",
    justifyContent: "center",
  },
});
