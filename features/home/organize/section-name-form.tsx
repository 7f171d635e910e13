/*
 * Asks for the name of a new or an existing section and passes it on trimmed. The typed text is
 * local state, and one condition governs both the button and the keyboard's submit key. The form
 * neither clears nor closes itself after submitting; that is left to its parent.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { SECTION_NAME_MAX_LENGTH } from "#contract/text-limits.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { FormField } from "#ui/forms/form-field.tsx";

interface SectionNameFormProps {
  /** Of the section that is renamed. Without it a new one is named. */
  oldName: string | undefined;
  isBusy: boolean;
  onSubmit: (name: string) => void;
}

export function SectionNameForm({ oldName, isBusy, onSubmit }: SectionNameFormProps) {
  const { t } = useI18n();
  // oldName counts only on the first render. A later change to it leaves the typed text alone.
  const [text, setText] = useState(oldName ?? "");
  const name = text.trim();
  const isNew = oldName === undefined;
  // Compares the trimmed name, so " Work " isn't a change from "Work". For a new section oldName
  // is undefined, and only the empty name is ruled out.
  const canSubmit = !isBusy && name !== "" && name !== oldName;

  function submit() {
    // The keyboard's key doesn't go through the disabled button, so the condition is checked here
    // too.
    if (canSubmit) onSubmit(name);
  }

  return (
    <View style={styles.form}>
      <View style={styles.field}>
        <FormField
          label={t("Section name")}
          value={text}
          onChangeText={setText}
          onSubmitEditing={submit}
          maxLength={SECTION_NAME_MAX_LENGTH}
          returnKeyType="done"
          autoFocus
          isOnCard
        />
      </View>
      <NativeActionButton
        label={isNew ? t("Create") : t("Save")}
        accessibilityLabel={isNew ? t("Create section") : t("Save section name")}
        disabled={!canSubmit}
        onPress={submit}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  form: { flexDirection: "row", gap: 8, paddingHorizontal: 12, paddingTop: 6 },
  field: { flex: 1, minWidth: 0 },
});
