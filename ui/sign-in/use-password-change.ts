/*
 * Holds the three fields of the password form and sends the change. Saving compares the new
 * password with its confirmation first, so a mismatch never reaches the server; useAction then
 * runs the request and keeps its busy state and error.
 */
import { useState } from "react";
import { changePassword, PasswordChangedError } from "#client/account/account.ts";
import { useI18n } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { useAction } from "../hooks/use-action.ts";

const empty = { current: "", next: "", confirmation: "" };

export function usePasswordChange(close: () => void) {
  const { t } = useI18n();
  const [fields, setFields] = useState(empty);
  const { isBusy, error, setError, run } = useAction();
  const isReady = Object.values(fields).every(Boolean);

  async function send(hasFocus: () => boolean) {
    await changePassword(fields.current, fields.next).catch((failure: unknown) => {
      // This error counts as a change that went through: its message is shown, and the fields are
      // still emptied. Others go on to run.
      if (!(failure instanceof PasswordChangedError)) throw failure;
      showAlert(failure.message);
    });
    setFields(empty);
    if (hasFocus()) close();
  }

  async function save() {
    if (!isReady) return;
    if (fields.next !== fields.confirmation) setError(t("Passwords do not match"));
    else await run(send, { fallback: t("Could not change password") });
  }

  return {
    fields,
    /** What was wrong may be right now. */
    edit: (changed: Partial<typeof empty>) => {
      setError(undefined);
      setFields((last) => ({ ...last, ...changed }));
    },
    error,
    isBusy,
    isReady,
    save,
  };
}
