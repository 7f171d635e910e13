import { type ComponentRef, type RefObject, useLayoutEffect } from "react";
import {
  StyleSheet,
  TextInput,
  type TextInputKeyPressEvent,
  type TextInputProps,
  useWindowDimensions,
} from "react-native";
import { textField } from "#platform/input/text-field.ts";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { MAX_FONT_SCALE, typeScale } from "#ui/theme/tokens.ts";

interface ComposerFieldProps extends Pick<
  TextInputProps,
  "value" | "selection" | "onChangeText" | "onSelectionChange" | "onFocus" | "autoFocus"
> {
  field: RefObject<ComponentRef<typeof TextInput> | null>;
  label: string;
  /** Only heard, after the label. */
  note: string | undefined;
  showsLabel: boolean;
  onKeyPress: (event: TextInputKeyPressEvent) => void;
  /** Ties it to its open list. */
  list: object | undefined;
}

const MAX_LINES = 5;
/** Of a low window, in which the list and the messages need room too. */
const MAX_SHARE = 0.3;
const { lineHeight } = typeScale.body;

/** As high as its text, up to five lines. Return breaks the line, also where there is a keyboard. */
export function ComposerField({
  field,
  label,
  note,
  showsLabel,
  list,
  ...input
}: ComposerFieldProps) {
  const { foreground, mutedForeground } = useMobileTokens();
  const appearance = useResolvedAppearance();
  const { height, fontScale } = useWindowDimensions();
  const line = lineHeight * Math.min(fontScale, MAX_FONT_SCALE);
  const room = Math.floor((height * MAX_SHARE - 2 * PADDING) / line);
  const lines = Math.min(Math.max(room, 1), MAX_LINES);

  useLayoutEffect(() => textField.fitHeight(field.current), [field, input.value]);

  return (
    <TextInput
      {...input}
      ref={field}
      multiline
      accessibilityLabel={note ? `${label}, ${note}` : label}
      placeholder={showsLabel ? label : undefined}
      placeholderTextColor={mutedForeground}
      keyboardAppearance={appearance}
      style={[
        styles.field,
        // The space belongs to the field, so that a tap beside the text reaches it.
        {
          color: foreground,
          minHeight: line + 2 * PADDING,
          maxHeight: lines * line + 2 * PADDING,
        },
        textField.growing(PADDING),
      ]}
      {...list}
    />
  );
}

const PADDING = 11;

const styles = StyleSheet.create({
  field: {
    flex: 1,
    minWidth: 0,
    paddingHorizontal: 14,
    textAlignVertical: "center",
    ...typeScale.body,
  },
});
