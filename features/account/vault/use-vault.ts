import { useState } from "react";
import { isIdentityConfirmationRequired } from "#contract/account/security.ts";
import type { VaultRevealed } from "#contract/tools/secrets.ts";
import { useI18n } from "#i18n/t.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";
import { settingsKey, settingsRpc, type SettingsTarget } from "#ui/settings/settings-target.ts";
import { useIdentityConfirmation } from "../identity/use-identity-confirmation.tsx";
import { type CredentialDestination, withCredential } from "./credential-kinds.ts";

export function useVault(target: SettingsTarget) {
  const { t } = useI18n();
  const call = settingsRpc(target);
  const { scope } = target;
  const { withIdentityConfirmation, identityDialog } = useIdentityConfirmation();
  const action = useAction();
  const [revealed, setRevealed] = useState<{ name: string; secret: VaultRevealed }>();
  const credentials = useLoad(
    async (signal) => {
      const list = await call("vault/list", { scope }, { signal });
      action.setError(undefined);
      return list;
    },
    { key: settingsKey(target) },
  );

  /** A list that was asked for before a change would not have it. */
  const dropRunningLoad = () => credentials.set((list) => list);

  const reveal = (name: string) =>
    action.run(
      async (hasFocus) => {
        const secret = await withIdentityConfirmation(() =>
          call("vault/reveal", { scope, name }),
        ).catch(unlessCancelled);
        if (secret && hasFocus()) setRevealed({ name, secret });
      },
      { fallback: t("Could not show the credential") },
    );

  async function remove(name: string) {
    const question = { title: t("Remove {name}?", { name }), action: t("Remove") };
    if (!(await confirmDestructive(question))) return;
    await action.run(
      async () => {
        dropRunningLoad();
        await call("vault/remove", { scope, name });
        credentials.set((list) => list?.filter((credential) => credential.name !== name));
      },
      { fallback: t("Could not remove the credential") },
    );
  }

  /** Its failure is for the sheet to show. */
  async function save(destination: CredentialDestination, value: string) {
    dropRunningLoad();
    action.setError(undefined);
    const saved = await call("vault/put", { scope, destination, value });
    credentials.set((list = []) => withCredential(list, saved));
  }

  const hide = () => setRevealed(undefined);

  return { credentials, action, revealed, identityDialog, reveal, hide, remove, save };
}

/** The server's demand for a confirmation is what remains when the person has cancelled it. */
function unlessCancelled(failure: unknown): undefined {
  if (!isIdentityConfirmationRequired(failure)) throw failure;
}
