import {
  Box,
  Host,
  LazyColumn,
  ListItem,
  ModalBottomSheet,
  type ModalBottomSheetRef,
  Text,
} from "@expo/ui/jetpack-compose";
import {
  background,
  clickable,
  clip,
  defaultMinSize,
  fillMaxWidth,
  padding,
  selectable,
  Shapes,
  size,
} from "@expo/ui/jetpack-compose/modifiers";
import { useRef } from "react";
import { isComposeViewAvailable } from "#platform/controls/compose-views.ts";
import type { ColorScheme } from "../look/overlay-look.ts";

export interface ActionSheetProps {
  title?: string;
  choices: string[];
  /** The chosen one; -1 for none yet. Without it the choices are plain actions. */
  selected?: number;
  colorScheme: ColorScheme;
  colors: { container: string; text: string; scrim: string; grip: string; accent: string };
  onDismiss: () => void;
  /** `hide` ends when the sheet has left the screen. */
  onChoose: (index: number, hide: () => Promise<void>) => void;
}

const views = ["HostView", "BoxView", "ModalBottomSheetView", "LazyColumnView"].concat(
  "ListItemView",
  "SlotView",
  "TextView",
);

export const isActionSheetAvailable = (): boolean => views.every(isComposeViewAvailable);

export function ActionSheet(props: ActionSheetProps) {
  const { title, choices, selected, colors, onDismiss, onChoose } = props;
  const sheet = useRef<ModalBottomSheetRef>(null);
  const hide = async () => sheet.current?.hide();

  return (
    <Host
      useViewportSizeMeasurement
      colorScheme={props.colorScheme}
      seedColor={colors.accent}
      style={{ position: "absolute", width: 0, height: 0 }}
    >
      <ModalBottomSheet
        ref={sheet}
        skipPartiallyExpanded
        containerColor={colors.container}
        contentColor={colors.text}
        scrimColor={colors.scrim}
        onDismissRequest={onDismiss}
      >
        <ModalBottomSheet.DragHandle>
          <Box modifiers={[padding(0, 16, 0, 16)]}>
            <Box
              modifiers={[size(32, 4), clip(Shapes.RoundedCorner(2)), background(colors.grip)]}
            />
          </Box>
        </ModalBottomSheet.DragHandle>
        <LazyColumn modifiers={[fillMaxWidth()]} contentPadding={{ bottom: 24 }}>
          {title ? (
            <Text
              color={colors.text}
              style={{ typography: "titleMedium" }}
              modifiers={[padding(16, 8, 16, 20)]}
            >
              {title}
            </Text>
          ) : null}
          {choices.map((choice, index) => (
            <Choice
              key={choice}
              text={choice}
              selected={selected === undefined ? undefined : index === selected}
              colors={colors}
              onPress={() => onChoose(index, hide)}
            />
          ))}
        </LazyColumn>
      </ModalBottomSheet>
    </Host>
  );
}

interface ChoiceProps extends Pick<ActionSheetProps, "colors"> {
  text: string;
  selected: boolean | undefined;
  onPress: () => void;
}

const Choice = ({ text, selected, colors, onPress }: ChoiceProps) => (
  <ListItem
    colors={{ containerColor: colors.container, contentColor: colors.text }}
    modifiers={[
      fillMaxWidth(),
      defaultMinSize({ minHeight: 56 }),
      selected === undefined ? clickable(onPress) : selectable(selected, onPress, "radioButton"),
    ]}
  >
    <ListItem.HeadlineContent>
      <Text style={{ typography: "bodyLarge" }}>{text}</Text>
    </ListItem.HeadlineContent>
    {selected ? (
      <ListItem.TrailingContent>
        <Text color={colors.accent} style={{ typography: "bodyLarge" }}>
          ✓
        </Text>
      </ListItem.TrailingContent>
    ) : null}
  </ListItem>
);
