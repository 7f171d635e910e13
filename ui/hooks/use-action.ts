import { useRef, useState } from "react";
import { errorText } from "#client/errors/error-text.ts";
import { showFailure } from "#client/errors/show-failure.ts";
import { noteSession } from "#client/session/note-session.ts";
import { useI18n } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { isUnauthorizedError } from "#shared/net/failures.ts";
import { notifyLateEnd } from "./late-end.ts";
import { useFocusNote } from "./use-focus-note.ts";

interface ActionOptions {
  /** Shows a failure in an alert with this title, and not as `error`. */
  alert?: string;
  /** The text for a failure that has no text of its own. Titles the alert when the screen was left. */
  fallback?: string;
}

export interface Action {
  isBusy: boolean;
  /** The text of the last failure, until the next run. */
  error: string | undefined;
  /** For a form's own objections, and to clear the error when the person types. */
  setError: (text: string | undefined) => void;
  /**
   * For work outside of `run`, such as a queued save. Whoever has left the screen is told in an alert:
   * nobody else would tell them that what they did there has failed.
   */
  tell: (failure: unknown, options?: ActionOptions) => void;
  /**
   * Does nothing while another run of this hook is under way, and never fails. Ask `hasFocus()`
   * before navigating after an `await`: going back from a screen that was left closes another one.
   */
  run: Run;
  /** As `run`, but waits for its turn: for what a person has entered during another run. */
  enqueue: Run;
}

type Run = (
  work: (hasFocus: () => boolean) => Promise<unknown>,
  options?: ActionOptions,
) => Promise<void>;

/** What a person sets off on a screen. Actions that must not overlap share one of these. */
export function useAction(): Action {
  const { t } = useI18n();
  const noteFocus = useFocusNote();
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState<string>();
  // A second press can arrive before the render that disables the control.
  const running = useRef<Promise<void>>(undefined);

  const tell: Action["tell"] = (failure, { alert, fallback } = {}) => {
    if (alert !== undefined) {
      showAlert(alert, errorText(failure, fallback ?? t("Try again.")));
      return;
    }
    setError(errorText(failure, fallback));
    const hasFocus = noteFocus();
    if (!hasFocus()) showFailure(fallback ?? t("Could not complete action"), failure);
  };

  const start: Run = async (work, options) => {
    setBusy(true);
    const isSameSession = noteSession();
    const hasFocus = noteFocus();
    try {
      await work(hasFocus);
    } catch (failure) {
      // Work such as a sign-out changes the session by itself, and its person is still there. Whoever
      // was signed out by the server is on the way to the sign-in form, which says enough.
      const isStillThere = hasFocus() && !isUnauthorizedError(failure);
      if (isSameSession() || isStillThere) tell(failure, options);
    }
    running.current = undefined;
    setBusy(false);
    if (isSameSession() && !hasFocus()) notifyLateEnd();
  };

  const run: Run = async (work, options) => {
    if (running.current) return;
    setError(undefined);
    await (running.current = start(work, options));
  };

  const enqueue: Run = async (work, options) => {
    const isSameSession = noteSession();
    // Now and not at its turn: what it waits for may fail, which the person has yet to read.
    setError(undefined);
    while (running.current) await running.current;
    if (isSameSession()) await (running.current = start(work, options));
  };

  return { isBusy, error, setError, tell, run, enqueue };
}
