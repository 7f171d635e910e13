import { StyleSheet, View } from "react-native";
import { savedCompatibleEndpointMatches } from "#contract/models/compatible-servers.ts";
import { MAX_MODEL_HEADERS, type ModelHeaderRows } from "#contract/models/headers.ts";
import {
  MODEL_HEADER_NAME_MAX_LENGTH,
  MODEL_HEADER_VALUE_MAX_LENGTH,
} from "#contract/text-limits.ts";
import { useI18n } from "#i18n/t.ts";
import { COMPATIBLE_THINKING_LEVELS } from "#shared/models/thinking-levels.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { ChoiceRow } from "#ui/settings/menu-rows.tsx";
import { SettingsFooter, SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsSwitch } from "#ui/settings/settings-switch.tsx";
import type { SectionProps } from "../editor/connection-editor.ts";
import { thinkingLevelLabel } from "../thinking-level-label.ts";
import { ExactField, NumberField, SecretField } from "./connection-fields.tsx";

/** What a compatible server's model can do, the headers that it is sent, and its limits. */
export function ServerAdvanced(props: SectionProps) {
  const { t } = useI18n();
  const { form, isBusy } = props.view;
  const { edit } = props.editor;
  const levels = COMPATIBLE_THINKING_LEVELS.map((key) => ({
    key,
    label: thinkingLevelLabel(key, t),
  }));
  const limit = (field: "contextWindow" | "maxTokens" | "maxImagesPerPrompt") => ({
    value: form[field],
    onChangeText: (text: string) => edit({ [field]: text }),
    editable: !isBusy,
  });
  return (
    <View style={styles.panel}>
      <SettingsGroup>
        <SettingsSwitch
          label={t("Supports thinking")}
          value={form.reasoning}
          disabled={isBusy}
          onChange={(reasoning) => edit({ reasoning, ...(!reasoning && { thinkingLevel: null }) })}
        />
        {form.reasoning ? (
          <ChoiceRow
            label={t("Reasoning effort")}
            choices={[{ key: "off", label: t("Default") }, ...levels]}
            value={form.thinkingLevel ?? "off"}
            disabled={isBusy}
            onChange={(level) => edit({ thinkingLevel: level === "off" ? null : level })}
          />
        ) : null}
        <SettingsSwitch
          label={t("Supports images")}
          value={form.supportsImages}
          disabled={isBusy}
          onChange={(supportsImages) => edit({ supportsImages })}
        />
      </SettingsGroup>
      <Headers {...props} />
      <NumberField label={t("Context limit")} digits={7} {...limit("contextWindow")} />
      <NumberField label={t("Maximum output tokens")} digits={6} {...limit("maxTokens")} />
      {form.supportsImages ? (
        <NumberField
          label={t("Maximum images per request")}
          digits={4}
          {...limit("maxImagesPerPrompt")}
        />
      ) : null}
    </View>
  );
}

function Headers({ view: { form, credential, isBusy }, editor }: SectionProps) {
  const { t } = useI18n();
  const isSavedServer = savedCompatibleEndpointMatches(form.baseUrl, credential?.baseUrl);
  // The server gives back the names alone, so after any edit all values have to be typed again.
  const savedNames = isSavedServer ? (credential?.headerNames ?? []) : [];
  const rows = form.headerRows ?? savedNames.map((name) => ({ name, value: "" }));
  const isValueMissing = ({ name, value }: ModelHeaderRows[number]) =>
    value === "" && savedNames.includes(name);
  const setRows = (headerRows: ModelHeaderRows) => editor.edit({ headerRows });
  const setRow = (at: number, changed: ModelHeaderRows[number]) =>
    setRows(rows.map((row, index) => (index === at ? changed : row)));
  return (
    <SettingsSection label={t("Headers")}>
      {rows.map((row, at) => (
        <View key={at} style={styles.header}>
          <View style={styles.headerField}>
            <ExactField
              label={t("Header name")}
              maxLength={MODEL_HEADER_NAME_MAX_LENGTH}
              value={row.name}
              onChangeText={(name) => setRow(at, { ...row, name })}
              editable={!isBusy}
            />
          </View>
          <View style={styles.headerField}>
            <SecretField
              label={t("Header value")}
              placeholder={savedNames.includes(row.name) ? "••••••••" : t("Header value")}
              maxLength={MODEL_HEADER_VALUE_MAX_LENGTH}
              value={row.value}
              onChangeText={(value) => setRow(at, { ...row, value })}
              editable={!isBusy}
            />
          </View>
          <NativeActionButton
            key={rows.length} // the second half of a double press would remove the next one
            prominence="plain"
            accessibilityLabel={t("Remove header")}
            icon={{ android: "close", size: 20 }}
            disabled={isBusy}
            onPress={() => setRows(rows.filter((_, index) => index !== at))}
            style={styles.remove}
          />
        </View>
      ))}
      {form.headerRows?.some(isValueMissing) ? (
        <View accessibilityLiveRegion="polite">
          <SettingsFooter>
            {t("Saved values can’t be shown. Type each one again to change the headers.")}
          </SettingsFooter>
        </View>
      ) : null}
      <NativeActionButton
        label={t("Add header")}
        icon={{ android: "add" }}
        prominence="secondary"
        disabled={isBusy || rows.length >= MAX_MODEL_HEADERS}
        onPress={() => setRows([...rows, { name: "", value: "" }])}
      />
    </SettingsSection>
  );
}

const styles = StyleSheet.create({
  panel: { gap: 16, paddingBottom: 12 },
  header: { flexDirection: "row", gap: 6 },
  headerField: { flex: 1, minWidth: 0 },
  remove: { minWidth: 44, alignSelf: "stretch" },
});
