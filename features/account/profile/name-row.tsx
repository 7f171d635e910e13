import { useI18n } from "#i18n/t.ts";
import { accountDisplay } from "#shared/text/display-names.ts";
import { NameDialog } from "#ui/controls/name-dialog.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { useAccountNameEditor } from "./use-account-name-editor.ts";
import type { SignedInPerson } from "./use-me.ts";

/** Who is signed in. A press opens the dialog that changes the name. */
export function NameRow({ me }: { me: SignedInPerson }) {
  const { t } = useI18n();
  const editor = useAccountNameEditor(me);
  const { label } = accountDisplay(me.data ?? {}, t("Your account"));
  const email = me.data?.email === label ? undefined : me.data?.email;
  return (
    <>
      <SettingsRow
        title={label}
        detail={me.data || me.error ? email : " "}
        prominent
        chevron
        accessibilityLabel={t("Edit name")}
        accessibilityValue={{ text: email ? `${label}, ${email}` : label }}
        disabled={me.data === undefined}
        dimmed={editor.isSaving}
        onPress={editor.editName}
      />
      {editor.draft === undefined ? null : (
        <NameDialog
          draft={editor.draft}
          error={editor.error}
          saving={editor.isSaving}
          onChange={editor.changeDraft}
          onSave={(name) => void editor.saveName(name)}
          onClose={editor.closeNameDialog}
        />
      )}
    </>
  );
}
