import { ActivityIndicator, Text } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { Dialog, DialogButton, DialogField } from "#ui/controls/dialog.tsx";
import { FormError } from "#ui/controls/form-error.tsx";
import { useOwnPasswordTraits } from "#ui/forms/use-own-password-traits.ts";
import { codeTraits } from "#ui/secrets/secret-fields.ts";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsError } from "#ui/settings/settings-status.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import type { SecurityProps } from "../sign-in-methods/security-props.ts";
import { useAccountDeletion } from "./use-account-deletion.ts";

/** The row "Delete account" and the form that it opens. */
export function AccountDeletion(props: SecurityProps) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  const deletion = useAccountDeletion(props);
  const { isBusy, action } = props;
  return (
    <SettingsSection>
      <SettingsGroup>
        <SettingsRow
          title={t("Delete account")}
          destructive
          disabled={isBusy}
          dimmed={isBusy}
          endSymbol={isBusy ? <ActivityIndicator aria-hidden color={mutedForeground} /> : null}
          onPress={() => void deletion.requestDeletion()}
        />
      </SettingsGroup>
      {deletion.form ? (
        <DeletionDialog {...props} deletion={deletion} />
      ) : (
        <SettingsError text={action.error} />
      )}
    </SettingsSection>
  );
}

interface DeletionDialogProps extends SecurityProps {
  deletion: ReturnType<typeof useAccountDeletion>;
}

function DeletionDialog({ deletion, security, action, isBusy }: DeletionDialogProps) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  const { form, hasPassword } = deletion;
  const ownPasswordTraits = useOwnPasswordTraits();
  const submit = () => void deletion.handleDeletion();
  const proofButton = (label: string, prove: () => Promise<void>) => (
    <NativeActionButton
      label={label}
      prominence="secondary"
      fill
      disabled={isBusy}
      onPress={() => void prove()}
    />
  );

  return (
    <Dialog
      title={t("Delete your account?")}
      onClose={deletion.close}
      buttons={
        <>
          <DialogButton label={t("Cancel")} disabled={isBusy} onPress={deletion.close} />
          <DialogButton
            label={t("Delete")}
            destructive
            disabled={!deletion.canDelete}
            onPress={submit}
          />
        </>
      }
    >
      <Text style={[typeScale.secondary, { color: mutedForeground }]}>
        {t(
          "This permanently deletes your account, bots, conversations, memories, files, and saved connections. This cannot be undone.",
        )}
      </Text>
      {!hasPassword && security.data?.sso
        ? proofButton(t("Sign in again"), deletion.signInAgain)
        : null}
      {!hasPassword && security.data?.emailDeletion
        ? proofButton(t("Send deletion code"), deletion.sendCode)
        : null}
      {hasPassword || form?.isCodeSent ? (
        <DialogField
          label={hasPassword ? t("Current password") : t("Deletion code")}
          {...(hasPassword ? ownPasswordTraits : codeTraits)}
          secureTextEntry={hasPassword}
          autoCapitalize="none"
          autoCorrect={false}
          editable={!isBusy}
          value={form?.input}
          error={action.error}
          onChangeText={deletion.type}
        />
      ) : (
        <FormError text={action.error} />
      )}
    </Dialog>
  );
}
