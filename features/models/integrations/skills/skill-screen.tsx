import { Stack } from "expo-router";
import { StyleSheet } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { titleBetweenButtons } from "#platform/look/header-edge.ts";
import { FormTextArea } from "#ui/forms/form-text-area.tsx";
import { trailingHeaderOptions } from "#ui/frame/header-buttons.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsStatus } from "#ui/settings/settings-status.tsx";
import { typeScale } from "#ui/theme/tokens.ts";
import { asTyped } from "../fields.tsx";
import { useSkill } from "./use-skill.ts";

/** One skill as the text of its SKILL.md. */
export function SkillScreen() {
  const { id } = useRouteParams();
  const skillId = typeof id === "string" ? id : "";
  return <SkillEditor key={skillId} skillId={skillId} />;
}

function SkillEditor({ skillId }: { skillId: string }) {
  const { t } = useI18n();
  const editor = useSkill(skillId);
  const { load, saving, title, content, isReadOnly } = editor;
  const save = isReadOnly
    ? { headerRight: () => null }
    : trailingHeaderOptions(t("Save"), () => void editor.save(), !editor.canSave);

  return (
    <SettingsPage>
      <Stack.Screen options={{ title, ...titleBetweenButtons, ...save }} />
      {content === undefined ? (
        <SettingsStatus load={load} />
      ) : (
        <FormTextArea
          {...asTyped}
          label="SKILL.md"
          value={content}
          onChangeText={editor.setContent}
          readOnly={isReadOnly || saving.isBusy}
          error={saving.error}
          style={styles.editor}
        />
      )}
      {load.data && !isReadOnly && (
        <SettingsGroup>
          <SettingsRow
            title={t("Delete")}
            destructive
            dimmed={saving.isBusy}
            disabled={saving.isBusy}
            onPress={() => void editor.remove()}
          />
        </SettingsGroup>
      )}
    </SettingsPage>
  );
}

const styles = StyleSheet.create({
  // A long text scrolls inside the field, so that a refusal below it stays in view.
  editor: { ...typeScale.secondary, fontFamily: "monospace", minHeight: 320, maxHeight: 520 },
});
