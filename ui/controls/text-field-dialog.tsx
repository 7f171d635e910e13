import { useState } from "react";
import {
  KeyboardAvoidingView,
  Modal,
  Pressable,
  StyleSheet,
  Text,
  TextInput,
  type TextInputProps,
  View,
} from "react-native";
import { useFocusReturn } from "#platform/input/use-focus-return.ts";
import { withoutPressLook } from "#platform/look/page-look.ts";
import { useI18n } from "#i18n/t.ts";
import { useCloseOnLeave } from "../overlays/leaving.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { fontWeight } from "../theme/tokens.ts";
import { androidRipple, withAlpha } from "./press.ts";

export interface TextFieldDialogProps {
  title: string;
  label: string;
  submitLabel: string;
  cancelLabel?: string;
  value: string;
  error?: string | null;
  saving: boolean;
  /** Laid over the field's own settings, but never over its value, handlers and style. */
  input?: TextInputProps;
  extraAction?: { label: string; onPress: () => void } | null;
  onChange: (value: string) => void;
  onSubmit: (value: string) => void;
  onClose: () => void;
}

export const canSubmit = (value: string, saving: boolean) => !saving && value.trim() !== "";

/** Asks for one value. The caller keeps it, checks it and closes the dialog. */
export function TextFieldDialog(props: TextFieldDialogProps) {
  const { t } = useI18n();
  const { title, value, error, saving, extraAction, onSubmit, onClose } = props;
  const tokens = useMobileTokens();
  const ready = canSubmit(value, saving);
  useFocusReturn();
  useCloseOnLeave(onClose);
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
        <Pressable
          {...withoutPressLook}
          accessible={false}
          tabIndex={-1}
          onPress={onClose}
          style={[StyleSheet.absoluteFill, styles.backdrop]}
        />
        <View accessibilityViewIsModal style={[styles.dialog, { backgroundColor: tokens.card }]}>
          <Text accessibilityRole="header" style={[styles.title, { color: tokens.foreground }]}>
            {title}
          </Text>
          <View style={styles.fieldAndError}>
            <Field {...props} ready={ready} />
            {error ? (
              <Text accessibilityRole="alert" style={[styles.small, { color: tokens.destructive }]}>
                {error}
              </Text>
            ) : null}
          </View>
          <View style={styles.buttons}>
            <DialogButton
              label={props.cancelLabel ?? t("Cancel")}
              disabled={saving}
              onPress={onClose}
            />
            {extraAction ? <DialogButton {...extraAction} disabled={saving} /> : null}
            <DialogButton
              label={props.submitLabel}
              disabled={!ready}
              onPress={() => onSubmit(value)}
            />
          </View>
        </View>
      </KeyboardAvoidingView>
    </Modal>
  );
}

function Field(props: TextFieldDialogProps & { ready: boolean }) {
  const { label, value, error, saving, input, ready, onChange, onSubmit } = props;
  const tokens = useMobileTokens();
  const [focused, setFocused] = useState(false);
  const calm = focused ? tokens.foreground : tokens.mutedForeground;
  return (
    <View style={[styles.field, { borderColor: error ? tokens.destructive : calm }]}>
      <Text aria-hidden style={[styles.small, { color: tokens.mutedForeground }]}>
        {label}
      </Text>
      <TextInput
        autoFocus
        editable={!saving}
        returnKeyType="done"
        aria-label={label}
        {...input}
        {...{ "aria-invalid": Boolean(error) }}
        value={value}
        onChangeText={onChange}
        onSubmitEditing={() => {
          if (ready) onSubmit(value);
        }}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        style={[styles.input, { color: tokens.foreground }]}
      />
    </View>
  );
}

interface DialogButtonProps {
  label: string;
  disabled: boolean;
  onPress: () => void;
}

function DialogButton({ label, disabled, onPress }: DialogButtonProps) {
  const { primary } = useMobileTokens();
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      onPress={onPress}
      android_ripple={androidRipple(withAlpha(primary, 0.12))}
      style={[styles.button, disabled && styles.disabled]}
    >
      <Text style={[styles.buttonLabel, { color: primary }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  overlay: { flex: 1, alignItems: "center", justifyContent: "center", padding: 24 },
  backdrop: { cursor: "auto" },
  dialog: { width: "100%", maxWidth: 560, borderRadius: 28, padding: 24, gap: 16 },
  title: { fontSize: 24, lineHeight: 32 },
  fieldAndError: { gap: 4 },
  field: { borderWidth: 1, borderRadius: 4, paddingHorizontal: 16, paddingTop: 8 },
  input: { minHeight: 40, fontSize: 16 },
  small: { fontSize: 12 },
  buttons: { flexDirection: "row", flexWrap: "wrap", justifyContent: "flex-end", gap: 8 },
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
