import { type ReactNode, useId, useState } from "react";
import {
  KeyboardAvoidingView,
  Modal,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  TextInput,
  type TextInputProps,
  View,
} from "react-native";
import { useFocusReturn } from "#platform/input/use-focus-return.ts";
import { withoutPressLook } from "#platform/look/page-look.ts";
import { useCloseOnLeave } from "../hooks/leaving.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { fontWeight } from "../theme/tokens.ts";
import { FormError } from "./form-error.tsx";
import { androidRipple, withAlpha } from "./press.ts";

interface DialogProps {
  title: string;
  children: ReactNode;
  /** `DialogButton`s, which stand in a row below what scrolls. */
  buttons: ReactNode;
  /** For a press outside, Escape and the system's back button. */
  onClose: () => void;
}

/** A small form over a darkened screen. */
export function Dialog({ title, children, buttons, onClose }: DialogProps) {
  const tokens = useMobileTokens();
  useFocusReturn();
  if (!useCloseOnLeave(onClose)) return null;
  return (
    <Modal
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      aria-label={title}
      onRequestClose={onClose}
    >
      <KeyboardAvoidingView
        behavior="padding"
        style={[styles.overlay, { backgroundColor: tokens.overlay }]}
      >
        {/* Before the backdrop, so that the focus starts in the dialog. */}
        <View
          accessibilityViewIsModal
          style={[styles.dialog, { backgroundColor: tokens.card, borderColor: tokens.glassStroke }]}
        >
          <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
            <Text accessibilityRole="header" style={[styles.title, { color: tokens.foreground }]}>
              {title}
            </Text>
            {children}
          </ScrollView>
          <View style={styles.buttons}>{buttons}</View>
        </View>
        <Pressable
          {...withoutPressLook}
          accessible={false}
          tabIndex={-1}
          onPress={onClose}
          style={[StyleSheet.absoluteFill, styles.backdrop]}
        />
      </KeyboardAvoidingView>
    </Modal>
  );
}

interface DialogFieldProps extends Omit<TextInputProps, "onFocus" | "onBlur" | "style"> {
  label: string;
  error?: string | null | undefined;
}

/** Takes the focus as soon as it is shown. */
export function DialogField({ label, error, ...input }: DialogFieldProps) {
  const tokens = useMobileTokens();
  const [focused, setFocused] = useState(false);
  const errorId = useId();
  const calm = focused ? tokens.foreground : tokens.mutedForeground;
  return (
    <View style={styles.fieldAndError}>
      <View style={[styles.field, { borderColor: error ? tokens.destructive : calm }]}>
        <Text aria-hidden style={[styles.small, { color: tokens.mutedForeground }]}>
          {label}
        </Text>
        <TextInput
          autoFocus
          returnKeyType="done"
          aria-label={label}
          placeholderTextColor={tokens.faintForeground}
          {...input}
          {...{ "aria-invalid": Boolean(error), "aria-describedby": error ? errorId : undefined }}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          style={[styles.input, { color: tokens.foreground }]}
        />
      </View>
      <FormError id={errorId} text={error ?? undefined} />
    </View>
  );
}

interface DialogButtonProps {
  label: string;
  disabled: boolean;
  destructive?: boolean;
  onPress: () => void;
}

export function DialogButton({ label, disabled, destructive, onPress }: DialogButtonProps) {
  const tokens = useMobileTokens();
  const color = destructive ? tokens.destructive : tokens.primary;
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      onPress={onPress}
      android_ripple={androidRipple(withAlpha(color, 0.12))}
      style={[styles.button, disabled && styles.disabled]}
    >
      <Text style={[styles.buttonLabel, { color }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  overlay: { flex: 1, alignItems: "center", justifyContent: "center", padding: 24 },
  backdrop: { zIndex: 0, cursor: "auto" },
  dialog: {
    zIndex: 1,
    width: "100%",
    maxWidth: 560,
    flexShrink: 1,
    borderWidth: 1,
    borderRadius: 28,
    overflow: "hidden",
    boxShadow: "0 8px 40px #0004",
  },
  content: { padding: 24, paddingBottom: 8, gap: 16 },
  title: { fontSize: 24, lineHeight: 32 },
  fieldAndError: { gap: 4 },
  field: { borderWidth: 1, borderRadius: 4, paddingHorizontal: 16, paddingTop: 8 },
  input: { minHeight: 40, fontSize: 16 },
  small: { fontSize: 12 },
  buttons: {
    flexDirection: "row",
    flexWrap: "wrap",
    justifyContent: "flex-end",
    gap: 8,
    paddingHorizontal: 24,
    paddingTop: 8,
    paddingBottom: 24,
  },
  button: {
    minHeight: 48,
    paddingHorizontal: 12,
    borderRadius: 12,
    overflow: "hidden",
    justifyContent: "center",
  },
  buttonLabel: { fontSize: 14, fontWeight: fontWeight.semibold },
  disabled: { opacity: 0.38 },
});
