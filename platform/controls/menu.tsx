import {
  DropdownMenu,
  DropdownMenuItem,
  HorizontalDivider,
  Host,
  Icon,
  RNHostView,
  Text,
  useMaterialColors,
} from "@expo/ui/jetpack-compose";
import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from "react";
import {
  type ImageSourcePropType,
  Pressable,
  type StyleProp,
  View,
  type ViewStyle,
} from "react-native";
import { UNSEEN_MS } from "../input/second-touch.ts";
import type { ColorScheme } from "../look/overlay-look.ts";

export interface MenuAction {
  /** Reported when the entry is chosen; the title when there is none. */
  id?: string;
  title: string;
  /** "on" draws a check mark. */
  state?: "on" | "off";
  attributes?: { destructive?: boolean; disabled?: boolean; hidden?: boolean };
  subactions?: MenuAction[];
  /** Draws the subactions in this menu, between two lines, instead of in one of their own. */
  displayInline?: boolean;
  /** Stands before the title. A text names a system's symbol, of which this build has none. */
  image?: string | Exclude<ImageSourcePropType, string>;
  imageColor?: string;
  titleColor?: string;
}

export interface MenuHandle {
  show(): void;
}

export interface MenuProps {
  ref?: Ref<MenuHandle>;
  /** Not drawn on this build. */
  title?: string;
  actions: MenuAction[];
  colorScheme: ColorScheme;
  onPressAction: (event: { nativeEvent: { event: string } }) => void;
  onOpenMenu?: () => void;
  onCloseMenu?: () => void;
  /** A tap then does nothing. */
  shouldOpenOnLongPress?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  /** What opens the menu. It keeps its own label and role. */
  children: ReactNode;
}

const popup = { clippingEnabled: false };

export function MenuView({
  ref,
  actions,
  colorScheme,
  onPressAction,
  onOpenMenu,
  onCloseMenu,
  shouldOpenOnLongPress,
  style,
  testID,
  children,
}: MenuProps) {
  const [expanded, setExpanded] = useState(false);
  // A choice and the dismissal that follows it arrive before the next drawing.
  const openedAt = useRef<number>(undefined);

  function show() {
    if (openedAt.current !== undefined) return;
    openedAt.current = performance.now();
    setExpanded(true);
    onOpenMenu?.();
  }

  function close() {
    if (openedAt.current === undefined) return;
    openedAt.current = undefined;
    setExpanded(false);
    onCloseMenu?.();
  }

  /** The system gives a menu the second half of the tap that has opened it. */
  const isUnseen = () => performance.now() - (openedAt.current ?? 0) < UNSEEN_MS;

  function dismiss() {
    if (!isUnseen()) close();
  }

  function choose(action: MenuAction) {
    if (isUnseen()) return;
    onPressAction({ nativeEvent: { event: action.id ?? action.title } });
    close();
  }

  useImperativeHandle(ref, () => ({ show }));

  return (
    <View style={style} testID={testID}>
      <Host matchContents colorScheme={colorScheme}>
        <DropdownMenu expanded={expanded} onDismissRequest={dismiss} properties={popup}>
          <DropdownMenu.Trigger>
            <RNHostView matchContents>
              <Pressable
                accessible={false}
                focusable={false}
                android_disableSound
                onPress={shouldOpenOnLongPress ? undefined : show}
                onLongPress={shouldOpenOnLongPress ? show : undefined}
              >
                {children}
              </Pressable>
            </RNHostView>
          </DropdownMenu.Trigger>
          <DropdownMenu.Items>
            <Entries actions={actions} onChoose={choose} />
          </DropdownMenu.Items>
        </DropdownMenu>
      </Host>
    </View>
  );
}

interface EntriesProps {
  actions: MenuAction[];
  onChoose: (action: MenuAction) => void;
}

function Entries({ actions, onChoose }: EntriesProps) {
  return actions
    .filter((action) => !action.attributes?.hidden)
    .map((action, index, shown) => {
      const key = action.id ?? action.title;
      const { subactions = [], displayInline } = action;
      if (subactions.length === 0) {
        return <Entry key={key} action={action} onPress={() => onChoose(action)} />;
      }
      if (!displayInline) return <Submenu key={key} action={action} onChoose={onChoose} />;
      // One line stands between two groups, and none at the menu's ends.
      const next = shown[index + 1];
      return [
        index > 0 && <HorizontalDivider key={`${key} above`} />,
        <Entries key={key} actions={subactions} onChoose={onChoose} />,
        next && !next.displayInline && <HorizontalDivider key={`${key} below`} />,
      ];
    });
}

function Entry({ action, onPress }: { action: MenuAction; onPress: () => void }) {
  const { error } = useMaterialColors();
  const { title, state, attributes, image, imageColor, titleColor } = action;
  const iconColor = attributes?.destructive ? error : undefined;
  const textColor = titleColor ?? iconColor;
  const colors = {
    textColor,
    disabledTextColor: textColor,
    leadingIconColor: iconColor,
    disabledLeadingIconColor: iconColor,
  };
  return (
    <DropdownMenuItem
      enabled={!attributes?.disabled}
      elementColors={textColor ? colors : undefined}
      onClick={onPress}
    >
      {image === undefined || typeof image === "string" ? null : (
        <DropdownMenuItem.LeadingIcon>
          <Icon source={image} size={24} tint={imageColor ?? iconColor} />
        </DropdownMenuItem.LeadingIcon>
      )}
      <DropdownMenuItem.Text>
        <Text>{title}</Text>
      </DropdownMenuItem.Text>
      {state === "on" ? (
        <DropdownMenuItem.TrailingIcon>
          <Text>✓</Text>
        </DropdownMenuItem.TrailingIcon>
      ) : null}
    </DropdownMenuItem>
  );
}

function Submenu({ action, onChoose }: { action: MenuAction } & Pick<EntriesProps, "onChoose">) {
  const [open, setOpen] = useState(false);

  function choose(chosen: MenuAction) {
    setOpen(false);
    onChoose(chosen);
  }

  return (
    <DropdownMenu expanded={open} onDismissRequest={() => setOpen(false)} properties={popup}>
      <DropdownMenu.Trigger>
        <Entry action={{ ...action, state: "off" }} onPress={() => setOpen(true)} />
      </DropdownMenu.Trigger>
      <DropdownMenu.Items>
        <Entries actions={action.subactions ?? []} onChoose={choose} />
      </DropdownMenu.Items>
    </DropdownMenu>
  );
}
