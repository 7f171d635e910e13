import {
  AlertDialog,
  Host,
  OutlinedTextField,
  Text,
  TextButton,
  useNativeState,
} from "@expo/ui/jetpack-compose";
import { useState } from "react";
import { isComposeViewAvailable } from "#platform/controls/compose-views.ts";
import { UNSEEN_MS } from "../input/second-touch.ts";
import type { ColorScheme } from "../look/overlay-look.ts";

export interface MaterialNameDialogProps {
  draft: string;
  error?: string | null;
  saving: boolean;
  onChange: (name: string) => void;
  onSave: (name: string) => void;
  onClose: () => void;
  colorScheme: ColorScheme;
  colors: {
    container: string;
    text: string;
    muted: string;
    destructive: string;
    seed: string;
  };
  texts: { title: string; label: string; save: string; cancel: string };
}

const views = ["HostView", "AlertDialogView", "SlotView"].concat(
  "TextFieldView",
  "TextButton",
  "TextView",
);

export const isNameDialogAvailable = (): boolean => views.every(isComposeViewAvailable);

export function MaterialNameDialog(props: MaterialNameDialogProps) {
  const { draft, error, saving, onChange, onSave, colors, texts } = props;
  // The field keeps its own text: a new draft doesn't rewrite what is being typed.
  const value = useNativeState(draft);
  const selection = useNativeState({ start: 0, end: draft.length });
  const [typed, setTyped] = useState(draft);
  const [openedAt] = useState(() => performance.now());
  const { text, muted, destructive } = colors;
  const buttonColors = { contentColor: text, disabledContentColor: muted };

  /** The system gives a dialog the second half of the tap that has opened it. */
  const isUnseen = () => performance.now() - openedAt < UNSEEN_MS;

  function close() {
    if (!isUnseen()) props.onClose();
  }

  function change(name: string) {
    setTyped(name);
    onChange(name);
  }

  return (
    <Host
      useViewportSizeMeasurement
      colorScheme={props.colorScheme}
      seedColor={colors.seed}
      style={{ position: "absolute", width: 0, height: 0 }}
    >
      <AlertDialog
        onDismissRequest={close}
        colors={{ containerColor: colors.container, titleContentColor: text }}
      >
        <AlertDialog.Title>
          <Text style={{ typography: "headlineSmall" }}>{texts.title}</Text>
        </AlertDialog.Title>
        <AlertDialog.Text>
          <OutlinedTextField
            autoFocus
            singleLine
            value={value}
            selection={selection}
            maxLength={80}
            enabled={!saving}
            isError={Boolean(error)}
            keyboardOptions={{ capitalization: "words", imeAction: "done" }}
            keyboardActions={{
              onDone: (name) => {
                if (!saving && name.trim() !== "") onSave(name);
              },
            }}
            onValueChange={change}
            textSelectionColors={{ handleColor: text, backgroundColor: `${text}33` }}
            colors={{
              focusedTextColor: text,
              unfocusedTextColor: text,
              cursorColor: text,
              focusedIndicatorColor: text,
              focusedLabelColor: text,
              unfocusedIndicatorColor: muted,
              unfocusedLabelColor: muted,
              errorIndicatorColor: destructive,
              errorLabelColor: destructive,
              errorSupportingTextColor: destructive,
              errorCursorColor: destructive,
            }}
          >
            <OutlinedTextField.Label>
              <Text>{texts.label}</Text>
            </OutlinedTextField.Label>
            {error ? (
              <OutlinedTextField.SupportingText>
                <Text>{error}</Text>
              </OutlinedTextField.SupportingText>
            ) : null}
          </OutlinedTextField>
        </AlertDialog.Text>
        <AlertDialog.ConfirmButton>
          <TextButton
            enabled={!saving && draft.trim() !== ""}
            colors={buttonColors}
            onClick={() => isUnseen() || onSave(typed)}
          >
            <Text>{texts.save}</Text>
          </TextButton>
        </AlertDialog.ConfirmButton>
        <AlertDialog.DismissButton>
          <TextButton enabled={!saving} colors={buttonColors} onClick={close}>
            <Text>{texts.cancel}</Text>
          </TextButton>
        </AlertDialog.DismissButton>
      </AlertDialog>
    </Host>
  );
}
