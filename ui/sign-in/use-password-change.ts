import { useEffect, useRef, useState } from "react";
import { errorText } from "#client/errors/error-text.ts";
import { changePassword, PasswordChangedError } from "#client/session/account.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";

const empty = { current: "", next: "", confirmation: "" };

export function usePasswordChange(close: () => void) {
  const [fields, setFields] = useState(empty);
  const [error, setError] = useState<string>();
  const [isBusy, setBusy] = useState(false);
  const isRunning = useRef(false);
  const isOpen = useRef(true);
  const isReady = Object.values(fields).every(Boolean);

  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  async function send() {
    try {
      await changePassword(fields.current, fields.next);
    } catch (failure) {
      if (!(failure instanceof PasswordChangedError)) {
        setError(errorText(failure, t("Could not change password")));
        return;
      }
      showAlert(failure.message);
    }
    if (!isOpen.current) return;
    setFields(empty);
    close();
  }

  async function save() {
    if (!isReady || isRunning.current) return;
    if (fields.next !== fields.confirmation) {
      setError(t("Passwords do not match"));
      return;
    }
    isRunning.current = true;
    setBusy(true);
    setError(undefined);
    await send();
    isRunning.current = false;
    setBusy(false);
  }

  return {
    fields,
    edit: (changed: Partial<typeof empty>) => setFields((last) => ({ ...last, ...changed })),
    error,
    isBusy,
    isReady,
    save,
  };
}
