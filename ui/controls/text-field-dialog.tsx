import type { TextInputProps } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { Dialog, DialogButton, DialogField } from "./dialog.tsx";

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

const canSubmit = (value: string, saving: boolean) => !saving && value.trim() !== "";

/** Asks for one value. The caller keeps it, checks it and closes the dialog. */
export function TextFieldDialog(props: TextFieldDialogProps) {
  const { t } = useI18n();
  const { title, value, saving, extraAction, onSubmit, onClose } = props;
  const ready = canSubmit(value, saving);
  return (
    <Dialog
      title={title}
      onClose={onClose}
      buttons={
        <>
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
        </>
      }
    >
      <DialogField
        editable={!saving}
        {...props.input}
        label={props.label}
        error={props.error}
        value={value}
        onChangeText={props.onChange}
        onSubmitEditing={() => {
          if (ready) onSubmit(value);
        }}
      />
    </Dialog>
  );
}
