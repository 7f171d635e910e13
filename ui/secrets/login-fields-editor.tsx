/*
 * Draws one editor for each row of a website login, while the rows themselves belong to the
 * parent. Every edit, addition and removal goes up through `onChange` as a function of the rows,
 * and the result comes back in `fields`. The value inputs are also kept by position in `inputs`,
 * which lets the keyboard's "next" key move the focus from row to row. Fixed `labels` leave only
 * the values and their hidden switches to edit.
 */
import { StyleSheet, Text, type TextInputInstance, View } from "react-native";
import { LOGIN_FIELD_LIMIT } from "#contract/tools/logins.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "../controls/button.tsx";
import { NativeSwitch } from "../controls/switch.tsx";
import { FormField } from "../forms/form-field.tsx";
import { useMobileTokens } from "../theme/appearance.ts";
import { typeScale } from "../theme/tokens.ts";
import { emptyLoginField, type LoginFieldRow, loginFieldTraits } from "./secret-fields.ts";
import type { SecretInputs } from "./use-secret-sheet-close.ts";

export interface LoginFieldsEditorProps {
  /**
   * Each `id` has to be unique and stay the same while its row exists: it is the React key, and
   * edits and removals find their row by it.
   */
  fields: readonly LoginFieldRow[];
  /** Takes a function of the rows, so that quick edits don't undo each other. */
  onChange: (change: (rows: readonly LoginFieldRow[]) => LoginFieldRow[]) => void;
  /** Fixed labels by position. With them no row can be renamed, added or removed. */
  labels?: readonly string[];
  /**
   * When false, the text fields, the switches and the buttons for adding and removing are all
   * disabled.
   */
  editable: boolean;
  /** Each row's value field is registered here, at the row's position. */
  inputs: SecretInputs;
  /**
   * Gets the final text of a value field when its editing ends; the label fields don't call it.
   */
  onEndEditing: (text: string) => void;
  /**
   * Called from the keyboard of the last row's value field only.
   */
  onSubmit: () => void;
}

/** The fields of a website login, such as its username and password. */
export function LoginFieldsEditor(props: LoginFieldsEditorProps) {
  const { t } = useI18n();
  const { fields, labels, editable, onChange } = props;
  // The button for adding goes away at the limit. A new row is made from the rows of that moment,
  // not from those last drawn.
  return (
    <View style={styles.rows}>
      {fields.map((row, position) => (
        <LoginField key={row.id} {...props} row={row} position={position} />
      ))}
      {!labels && fields.length < LOGIN_FIELD_LIMIT ? (
        <NativeActionButton
          label={t("Add field")}
          icon={{ android: "add" }}
          prominence="secondary"
          fill={false}
          disabled={!editable}
          onPress={() => onChange((rows) => [...rows, emptyLoginField(rows)])}
        />
      ) : null}
    </View>
  );
}

/**
 * The "next" key leads from a label to the value of the same row, and from there to the value of
 * the row below, past that row's label. The button for removing appears only with two rows or
 * more, so the last one stays.
 */
function LoginField(props: LoginFieldsEditorProps & { row: LoginFieldRow; position: number }) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  const { row, position, fields, labels, editable, inputs, onChange } = props;
  const isLast = position === fields.length - 1;
  // Finds the row by its id among the current rows. Two edits before the next drawing therefore
  // both last, and an edit to a row that is gone changes nothing.
  const edit = (changed: Partial<LoginFieldRow>) =>
    onChange((rows) => rows.map((each) => (each.id === row.id ? { ...each, ...changed } : each)));

  // The value field is named by its fixed label, else by the row's trimmed label, else by "Value":
  // " PIN " gives "PIN", and a label of spaces gives "Value". Turning the hidden switch changes
  // how the value is typed and shown, not the value itself.
  return (
    <View style={styles.row}>
      {labels ? null : (
        <FormField
          isHeading
          label={t("Label")}
          value={row.label}
          onChangeText={(label) => edit({ label })}
          editable={editable}
          autoCorrect={false}
          {...loginFieldTraits(false)}
          returnKeyType="next"
          onSubmitEditing={() => inputs.current[position]?.focus()}
        >
          {fields.length > 1 ? (
            <NativeActionButton
              prominence="quiet"
              accessibilityLabel={t("Remove")}
              icon={{ android: "remove-circle-outline", size: 20 }}
              disabled={!editable}
              onPress={() => onChange((rows) => rows.filter(({ id }) => id !== row.id))}
              style={styles.remove}
            />
          ) : null}
        </FormField>
      )}
      <FormField
        ref={(input) => register(inputs, position, input)}
        label={labels?.[position] ?? (row.label.trim() || t("Value"))}
        {...(!labels && { placeholder: "" })}
        isOnCard
        value={row.value}
        onChangeText={(value) => edit({ value })}
        editable={editable}
        secureTextEntry={row.hidden}
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        {...loginFieldTraits(row.hidden)}
        returnKeyType={isLast ? "done" : "next"}
        onSubmitEditing={() => (isLast ? props.onSubmit() : inputs.current[position + 1]?.focus())}
        onEndEditing={({ nativeEvent }) => props.onEndEditing(nativeEvent.text)}
      />
      <View style={styles.hidden}>
        <Text aria-hidden style={[typeScale.secondary, { color: mutedForeground }]}>
          {t("Hidden")}
        </Text>
        <NativeSwitch
          accessibilityLabel={t("Hidden")}
          value={row.hidden}
          disabled={!editable}
          onValueChange={(hidden) => edit({ hidden })}
        />
      </View>
    </View>
  );
}

/**
 * React passes null when an input goes away. When a row moves up, the callback for its old
 * position gets null and the one for its new position gets the input. The array never shrinks:
 * after one of three rows is removed, position 2 holds null, which is why focusing uses `?.`.
 */
function register(inputs: SecretInputs, position: number, input: TextInputInstance | null) {
  inputs.current[position] = input;
}

const styles = StyleSheet.create({
  rows: { gap: 16 },
  row: { gap: 4 },
  remove: { minWidth: 48, alignSelf: "stretch" },
  hidden: {
    minHeight: 44,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
    paddingStart: 16,
  },
});
