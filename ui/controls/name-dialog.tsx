import { useI18n } from "#i18n/t.ts";
import { isNameDialogAvailable, MaterialNameDialog } from "#platform/controls/name-dialog.tsx";
import { useCloseOnLeave } from "../hooks/leaving.ts";
import { useMobileTokens, useResolvedAppearance } from "../theme/appearance.ts";
import { TextFieldDialog } from "./text-field-dialog.tsx";

export interface NameDialogProps {
  /** In place of "Edit name", "Save" and "Cancel". */
  texts?: { title: string; save: string; cancel: string };
  draft: string;
  error?: string | null;
  saving: boolean;
  onChange: (name: string) => void;
  onSave: (name: string) => void;
  onClose: () => void;
}

export const NameDialog = (props: NameDialogProps) =>
  isNameDialogAvailable() ? <ComposeNameDialog {...props} /> : <FallbackNameDialog {...props} />;

export function FallbackNameDialog({ draft, texts, onSave, ...props }: NameDialogProps) {
  const { t } = useI18n();
  return (
    <TextFieldDialog
      {...props}
      title={texts?.title ?? t("Edit name")}
      label={t("Name")}
      submitLabel={texts?.save ?? t("Save")}
      cancelLabel={texts?.cancel}
      value={draft}
      onSubmit={onSave}
      input={{ autoComplete: texts ? "off" : "name", maxLength: 80, selectTextOnFocus: true }}
    />
  );
}

function ComposeNameDialog(props: NameDialogProps) {
  const { t } = useI18n();
  const tokens = useMobileTokens();
  const colorScheme = useResolvedAppearance();
  if (!useCloseOnLeave(props.onClose)) return null;
  return (
    <MaterialNameDialog
      {...props}
      colorScheme={colorScheme}
      colors={{
        container: tokens.card,
        text: tokens.foreground,
        muted: tokens.mutedForeground,
        destructive: tokens.destructive,
        seed: tokens.primary,
      }}
      texts={{
        title: t("Edit name"),
        label: t("Name"),
        save: t("Save"),
        cancel: t("Cancel"),
        ...props.texts,
      }}
    />
  );
}
