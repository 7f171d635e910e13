import { useState } from "react";
import { errorText } from "#client/errors/error-text.ts";
import { noteSession } from "#client/session/note-session.ts";
import { useFocusNote } from "#ui/hooks/use-focus-note.ts";

/**
 * Like `useAction`, for actions that may overlap: a sign-in takes up to a minute and a half, and
 * leaving a label's field saves it in the same moment in which a button is pressed. The marker
 * names the control that shows the action as busy.
 */
export function useMarkedActions() {
  const noteFocus = useFocusNote();
  const [running, setRunning] = useState<{ marker: string }[]>([]);
  const [error, setError] = useState<string>();

  /** `isCurrent` turns false for good when the screen is left or its server, session or space is. */
  async function run(
    marker: string,
    fallback: string,
    work: (isCurrent: () => boolean) => Promise<unknown>,
  ) {
    const hasFocus = noteFocus();
    const isSameSpace = noteSession({ space: true });
    const isCurrent = () => hasFocus() && isSameSpace();
    if (!isCurrent()) return;
    const own = { marker };
    setRunning((all) => [...all, own]);
    setError(undefined);
    try {
      await work(isCurrent);
    } catch (failure) {
      if (isCurrent()) setError(errorText(failure, fallback));
    }
    setRunning((all) => all.filter((each) => each !== own));
  }

  return {
    run,
    isBusy: (marker: string) => running.some((each) => each.marker === marker),
    error,
    clearError: () => setError(undefined),
  };
}
