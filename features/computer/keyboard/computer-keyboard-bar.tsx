/*
 * Turns what happens in a nearly invisible text field, and presses on a row of keys, into commands
 * for a remote computer. Text changes and Backspace go through one field-changes object, which
 * works out what was added or removed; named keys skip it. Both ways end in one send function,
 * which drops commands while the bar is inactive and releases the latched Ctrl after sending.
 * Focus is tracked apart from this, because the field may have to take it back after a blur.
 */
import { type ComponentRef, useEffect, useRef, useState } from "react";
import { Pressable, StyleSheet, Text, TextInput, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { textField } from "#platform/input/text-field.ts";
import { filledLook, pressShape } from "#platform/look/page-look.ts";
import { Drawing } from "#platform/media/drawing.tsx";
import { ariaState } from "#ui/controls/aria-state.ts";
import { androidRipple, withAlpha } from "#ui/controls/press.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight } from "#ui/theme/tokens.ts";
import { createFieldChanges } from "./field-changes.ts";
import {
  commandsForKeyboardChange,
  type ComputerKeyboardChange,
  type ComputerKeyboardCommand,
  type ComputerKeyName,
  keyCommand,
} from "./keyboard-commands.ts";

interface ComputerKeyboardBarProps {
  /** While false, nothing is sent. */
  active: boolean;
  /**
   * Called once for each command, in typing order; one change of the text can yield several.
   */
  onCommand: (command: ComputerKeyboardCommand) => void;
}

/** A real keyboard has them too, and they don't change the field's text. */
const keysWithoutText: ComputerKeyName[] = [
  "Escape",
  "ArrowLeft",
  "ArrowDown",
  "ArrowUp",
  "ArrowRight",
];

/** A hidden field for the phone's own keyboard, and the keys which that keyboard lacks. */
export function ComputerKeyboardBar({ active, onCommand }: ComputerKeyboardBarProps) {
  const { t } = useI18n();
  const field = useRef<ComponentRef<typeof TextInput>>(null);
  // The initializer runs once per mount, so the remembered text survives renders. The field gets
  // no `value`, and this object holds the copy that the next change is compared with.
  const [changes] = useState(createFieldChanges);
  const [isFocused, setFocused] = useState(false);
  // The copy of the latch that is drawn; commands are built from the ref below.
  const [isControlShown, setControlShown] = useState(false);
  // A second key can arrive before the render that releases Ctrl.
  const isControlLatched = useRef(false);
  // A touch on the remote screen takes the focus, and the keyboard would go down with it.
  const keepsKeyboard = useRef(false);

  // When `active` turns false, the cleanup of the previous run comes first and clears
  // `keepsKeyboard`. Without that order the blur here would make `onBlur` focus the field again.
  useEffect(() => {
    if (!active) field.current?.blur();
    return () => {
      keepsKeyboard.current = false;
    };
  }, [active]);

  function latchControl(isLatched: boolean) {
    isControlLatched.current = isLatched;
    setControlShown(isLatched);
  }

  // An empty list leaves Ctrl latched: a correction from "teh" to "the" yields no commands, so
  // Ctrl still waits for the next key.
  function send(commands: ComputerKeyboardCommand[]) {
    if (!active || commands.length === 0) return;
    for (const command of commands) onCommand(command);
    latchControl(false);
  }
  // The argument is worked out before `send` looks at `active`, so text changed while inactive is
  // remembered but not sent, and doesn't turn up in a later change.
  const sendChange = (change: ComputerKeyboardChange) =>
    send(commandsForKeyboardChange(change, isControlLatched.current));
  const sendKey = (name: ComputerKeyName) => send([keyCommand(name, isControlLatched.current)]);

  function toggleKeyboard() {
    // Leaves `keepsKeyboard` alone too, so an inactive bar can't start holding the focus.
    if (!active) return;
    // Who has keys of their own could not leave the field with Tab, nor type into the page itself.
    keepsKeyboard.current = !isFocused && !textField.hasKeyboard();
    // `keepsKeyboard` has just become false here, since `isFocused` is true; that lets `onBlur`
    // accept the loss of focus.
    if (isFocused) field.current?.blur();
    else field.current?.focus();
  }

  return (
    <View style={styles.bar}>
      <TextInput
        ref={field}
        accessibilityLabel={t("Computer keyboard")}
        autoCapitalize="none"
        autoComplete="off"
        autoCorrect={false}
        spellCheck={false}
        submitBehavior="submit"
        blurOnSubmit={false} // the same, in the words of react-native-web
        onChangeText={(text) => sendChange(changes.textChanged(text))}
        {...textField.keepsEscape}
        onKeyPress={(event) => {
          // Keys that leave the text alone are sent from here. Characters arrive through
          // `onChangeText` and Return through `onSubmitEditing`; sending them here as well would
          // type them twice.
          const pressed = textField.keyOf(event);
          const name = keysWithoutText.find((each) => each === pressed?.name);
          if (name) {
            pressed?.take();
            sendKey(name);
          } else if (active && event.nativeEvent.key === "Backspace") {
            // Yields a command only if the field was empty and no deletion has just been reported.
            // With text in the field, the change of the text reports the deletion.
            sendChange(changes.backspacePressed());
          }
        }}
        onSelectionChange={({ nativeEvent: { selection } }) => {
          // Changes are compared at the end of the text only, so the caret is put back there. With
          // "abc" in the field, a selection from 1 to 3 becomes a caret at 3. A caret beyond the
          // remembered length, as when the selection event precedes the text change, is left
          // alone.
          const end = changes.length();
          if (Math.min(selection.start, selection.end) < end)
            textField.setCaret(field.current, end);
        }}
        onSubmitEditing={() => sendKey("Return")}
        onFocus={() => setFocused(true)}
        onBlur={() => (keepsKeyboard.current ? field.current?.focus() : setFocused(false))}
        style={styles.field}
      />
      <Key
        name={isFocused ? t("Hide keyboard") : t("Show keyboard")}
        selected={isFocused}
        onPress={toggleKeyboard}
      />
      <Key label="Esc" name={t("Escape")} onPress={() => sendKey("Escape")} />
      <Key label="Tab" name={t("Tab")} onPress={() => sendKey("Tab")} />
      <Key
        label="Ctrl"
        name={t("Control")}
        selected={isControlShown}
        onPress={() => latchControl(!isControlLatched.current)}
      />
      <Key label="←" name={t("Left")} onPress={() => sendKey("ArrowLeft")} />
      <Key label="↓" name={t("Down")} onPress={() => sendKey("ArrowDown")} />
      <Key label="↑" name={t("Up")} onPress={() => sendKey("ArrowUp")} />
      <Key label="→" name={t("Right")} onPress={() => sendKey("ArrowRight")} />
    </View>
  );
}

/** The icon font has no keyboard. */
const keyboardSymbol = {
  d: "M5 6h14a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V8a2 2 0 0 1 2-2zM7 10h.01M10.3 10h.01M13.7 10h.01M17 10h.01M9 14h6",
  fill: "none",
  strokeLinecap: "round",
} as const;

/**
 * What one button of the bar needs.
 */
interface KeyProps {
  /** Without one it shows the symbol of a keyboard. */
  label?: string;
  /**
   * Read out by screen readers in place of the label, which may be a bare arrow.
   */
  name: string;
  /**
   * Left out for keys that have no on and off state.
   */
  selected?: boolean;
  onPress: () => void;
}

/**
 * Draws one button. It holds no state of its own, so Ctrl and the keyboard key look pressed only
 * as long as the bar says so.
 */
function Key({ label, name, selected, onPress }: KeyProps) {
  const tokens = useMobileTokens();
  const color = selected ? tokens.primaryForeground : tokens.foreground;
  const backgroundColor = selected ? tokens.primary : tokens.secondary;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={name}
      accessibilityState={{ selected }}
      {...ariaState("button", { selected })}
      {...textField.keepsFocus}
      {...filledLook}
      hitSlop={2}
      android_ripple={androidRipple(withAlpha(color, 0.2))}
      onPress={onPress}
      style={[styles.key, { backgroundColor }, pressShape]}
    >
      {label ? (
        <Text numberOfLines={1} style={[styles.label, { color }]}>
          {label}
        </Text>
      ) : (
        <Drawing
          size={24}
          viewBox="0 0 24 24"
          paths={[{ ...keyboardSymbol, stroke: color, strokeWidth: 1.5 }]}
        />
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: "row",
    direction: "ltr", // the arrows keep their places
    justifyContent: "center",
    gap: 4,
    paddingHorizontal: 4,
    paddingVertical: 8,
  },
  // A field that is wholly invisible would get no keyboard. Below 16 points a phone's browser zooms in.
  field: { position: "absolute", width: 1, height: 1, start: 0, opacity: 0.01, fontSize: 16 },
  key: {
    flex: 1,
    maxWidth: 72,
    minHeight: 44,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 10,
  },
  label: { fontSize: 15, fontWeight: fontWeight.medium },
});
