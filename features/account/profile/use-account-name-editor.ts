/*
 * Keeps the state of a dialog for changing the account's name. The draft doubles as the open flag,
 * and one shared action supplies both the busy flag, which blocks opening, closing and saving, and
 * the error.
 */
import { useState } from "react";
import { updateAccountName } from "#client/account/account.ts";
import { useI18n } from "#i18n/t.ts";
import { accountDisplay } from "#shared/text/display-names.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import type { SignedInPerson } from "./use-me.ts";

const MAX_NAME_LENGTH = 80;

export function useAccountNameEditor(me: SignedInPerson) {
  const { t } = useI18n();
  /** Undefined while the dialog is closed. */
  const [draft, setDraft] = useState<string>();
  const { isBusy, error, setError, run } = useAction();
  const { label } = accountDisplay(me.data ?? {}, "");
  // A label that is only the email counts as no name, so the dialog then opens empty.
  const currentName = label === me.data?.email ? "" : label;

  function changeDraft(text: string) {
    setDraft(text);
    setError(undefined);
  }

  async function send(name: string) {
    await updateAccountName(name);
    // A rejected update never gets here, so the dialog stays open with the typed text.
    setDraft(undefined);
    void me.reload();
  }

  async function saveName(text: string) {
    if (isBusy) return;
    const name = text.trim();
    // An empty or unchanged name closes the dialog without a request.
    if (name === "" || name === currentName) setDraft(undefined);
    else if (name.length > MAX_NAME_LENGTH) setError(t("Use 80 characters or fewer"));
    else await run(() => send(name), { fallback: t("Could not update name") });
  }

  return {
    draft,
    error,
    isSaving: isBusy,
    changeDraft,
    saveName,
    editName() {
      if (!isBusy) changeDraft(currentName);
    },
    closeNameDialog() {
      if (!isBusy) setDraft(undefined);
    },
  };
}
