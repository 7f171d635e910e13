import { useRef, useState } from "react";
import { errorText } from "#client/errors/error-text.ts";
import { useI18n } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { useFocusNote } from "./use-focus-note.ts";

interface ActionOptions {
  /** Shows a failure in an alert with this title, and not as `error`. */
  alert?: string;
  /** The text for a failure that has no text of its own. */
  fallback?: string;
}

export interface Action {
  isBusy: boolean;
  /** The text of the last failure, until the next run. */
  error: string | undefined;
  /** For a form's own objections, and to clear the error when the person types. */
  setError: (text: string | undefined) => void;
  /**
   * Does nothing while another run of this hook is under way, and never fails. Ask `hasFocus()`
   * before navigating after an `await`: going back from a screen that was left closes another one.
   */
  run: (
    work: (hasFocus: () => boolean) => Promise<unknown>,
    options?: ActionOptions,
  ) => Promise<void>;
}

/** What a person sets off on a screen. Actions that must not overlap share one of these. */
export function useAction(): Action {
  const { t } = useI18n();
  const noteFocus = useFocusNote();
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState<string>();
  // A second press can arrive before the render that disables the control.
  const isRunning = useRef(false);

  const run: Action["run"] = async (work, { alert, fallback } = {}) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    setError(undefined);
    try {
      await work(noteFocus());
    } catch (failure) {
      if (alert === undefined) setError(errorText(failure, fallback));
      else showAlert(alert, errorText(failure, fallback ?? t("Try again.")));
    }
    isRunning.current = false;
    setBusy(false);
  };

  return { isBusy, error, setError, run };
}
