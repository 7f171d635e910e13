import { memo } from "react";
import { StyleSheet } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { compatibleModelRows, savedCompatibleModelIds } from "#shared/models/connection-form.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { Checkmark } from "#ui/controls/symbol.tsx";
import { RowBesideSwitch } from "#ui/settings/row-beside-switch.tsx";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import type { ConnectionEditor, SectionProps } from "../editor/connection-editor.ts";
import { ExactField } from "./connection-fields.tsx";

/** A compatible server's default model, and a switch for each further one. */
export function ServerModels({ view: { form, credential, probe, isBusy }, editor }: SectionProps) {
  const { t } = useI18n();
  const { modelId, enabledModelIds } = form;
  const saved = savedCompatibleModelIds(credential, form.baseUrl);
  const rows = compatibleModelRows(saved, enabledModelIds, probe.models);
  const isListed = rows.includes(modelId);
  const [firstFound] = probe.models;
  return (
    <SettingsSection label={t("Model")}>
      <SettingsGroup>
        {rows.map((id) => (
          <ModelRow
            key={id}
            id={id}
            isDefault={id === modelId}
            isEnabled={enabledModelIds.includes(id)}
            isProbing={probe.probing}
            isBusy={isBusy}
            editor={editor}
          />
        ))}
        {isListed ? (
          <SettingsRow
            title={t("Other model…")}
            accessibilityRole="radio"
            accessibilityState={{ checked: false }}
            disabled={probe.probing}
            onPress={() => editor.setModelId("")}
          />
        ) : null}
      </SettingsGroup>
      {isListed ? null : (
        <ExactField
          label={t("Model id")}
          placeholder={t("exact-model-id")}
          value={modelId}
          onChangeText={editor.setModelId}
          editable={!isBusy && !probe.probing}
        />
      )}
      {isListed || firstFound === undefined ? null : (
        <NativeActionButton
          variant="text"
          fill={false}
          label={t("Use a found model")}
          onPress={() => editor.setModelId(firstFound)}
          style={styles.foundButton}
        />
      )}
    </SettingsSection>
  );
}

interface ModelRowProps {
  id: string;
  isDefault: boolean;
  isEnabled: boolean;
  isProbing: boolean;
  isBusy: boolean;
  editor: ConnectionEditor;
}

/** A server may list hundreds, which must not render again with each letter typed into the form. */
const ModelRow = memo(function ModelRow(props: ModelRowProps) {
  const { id, isDefault, isEnabled, isProbing, isBusy, editor } = props;
  return (
    <RowBesideSwitch
      title={id}
      endSymbol={isDefault ? <Checkmark /> : null}
      accessibilityRole="radio"
      accessibilityState={{ checked: isDefault }}
      disabled={isProbing}
      onPress={() => editor.setModelId(id)}
      switchProps={{
        accessibilityLabel: id,
        value: isDefault || isEnabled,
        disabled: isBusy || isDefault,
        onValueChange: (on) => editor.enableModel(id, on),
      }}
    />
  );
});

const styles = StyleSheet.create({
  foundButton: { minHeight: 44, marginStart: 16 },
});
