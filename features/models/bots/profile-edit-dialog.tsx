import { useId, useState } from "react";
import { Pressable, StyleSheet, Text } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { pressShape } from "#platform/look/page-look.ts";
import { Dialog, DialogButton, DialogField } from "#ui/controls/dialog.tsx";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

interface ProfileEditDialogProps {
  value: string;
  /** Titles the dialog and names its field. */
  label: string;
  /** Names the button. */
  editLabel: string;
  placeholder?: string;
  maxLength: number;
  large?: boolean;
  /** Stands on the button in place of the value. */
  icon?: "plus";
  /** Opens no dialog meanwhile, but keeps the focus: this is where it returns to from the last one. */
  isBusy?: boolean;
  /** The text is trimmed, and may be empty. */
  onCommit: (text: string) => void;
  /** Only for "Cancel": a press beside the dialog can be a slip. */
  onCancel?: () => void;
}

/** A text that is a button, and opens a dialog to edit it. */
export function ProfileEditDialog(props: ProfileEditDialogProps) {
  const {
    value,
    label,
    editLabel,
    placeholder,
    maxLength,
    large = false,
    icon,
    isBusy = false,
    onCommit,
    onCancel,
  } = props;
  const { t } = useI18n();
  const { foreground, mutedForeground } = useMobileTokens();
  const [draft, setDraft] = useState<string>();
  const valueId = useId();
  const close = () => setDraft(undefined);
  function cancel() {
    close();
    onCancel?.();
  }

  function commit() {
    if (draft === undefined || draft.length > maxLength) return;
    close();
    onCommit(draft.trim());
  }

  const look = large
    ? [typeScale.title, { color: foreground }]
    : [typeScale.caption, { color: mutedForeground }];
  return (
    <>
      <Pressable
        role="button"
        aria-label={editLabel}
        accessibilityValue={{ text: value }}
        {...{ "aria-describedby": value && !icon ? valueId : undefined }}
        aria-busy={isBusy}
        onPress={() => {
          if (!isBusy) setDraft(value);
        }}
        style={[styles.button, !large && !icon && styles.below, isBusy && styles.busy, pressShape]}
      >
        {icon ? (
          <NativeSymbol ios="plus" android="add" size={22} />
        ) : (
          <Text id={valueId} style={[look, styles.text]}>
            {value || placeholder}
          </Text>
        )}
      </Pressable>
      {draft === undefined ? null : (
        <Dialog
          title={label}
          onClose={close}
          buttons={
            <>
              <DialogButton label={t("Cancel")} disabled={false} onPress={cancel} />
              <DialogButton
                label={t("Save")}
                disabled={draft.length > maxLength}
                onPress={commit}
              />
            </>
          }
        >
          <DialogField
            label={label}
            value={draft}
            maxLength={maxLength}
            onChangeText={setDraft}
            onSubmitEditing={commit}
          />
        </Dialog>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  button: {
    alignSelf: "center",
    justifyContent: "center",
    minWidth: 44,
    maxWidth: "100%",
    minHeight: 44,
    paddingHorizontal: 11,
    borderRadius: 12,
  },
  // The room for the finger would part the label from the name above it.
  below: { marginTop: -10 },
  busy: { opacity: 0.45 },
  text: { textAlign: "center" },
});
