import { useState } from "react";
import { notePlace, type Place } from "#client/api/note-place.ts";
import { noteSession } from "#client/session/note-session.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useFocusNote } from "#ui/hooks/use-focus-note.ts";

export interface ActionScope {
  /** Whether the screen has been open ever since. */
  hasFocus: () => boolean;
  /** For all calls of the action: the person may go on to another space before its end. */
  place: Place;
}

/**
 * Like `useAction`, for actions that may overlap: a sign-in takes up to a minute and a half, and
 * leaving a label's field saves it in the same moment in which a button is pressed. The marker
 * names the control that shows the action as busy.
 */
export function useMarkedActions() {
  const noteFocus = useFocusNote();
  const [running, setRunning] = useState<{ marker: string }[]>([]);
  const { error, setError, tell } = useAction();

  async function run(
    marker: string,
    fallback: string,
    work: (scope: ActionScope) => Promise<unknown>,
  ) {
    const hasFocus = noteFocus();
    const isSameSession = noteSession();
    const place = notePlace();
    const own = { marker };
    setRunning((all) => [...all, own]);
    setError(undefined);
    try {
      await work({ hasFocus, place });
    } catch (failure) {
      // Of a space that was just deleted, the server's own text says to sign in again.
      const told = selectedSpaceId() === null ? undefined : failure;
      if (isSameSession()) tell(told, { fallback });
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
