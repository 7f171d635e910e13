/*
 * Gathers what a thread shows about a failed last run. The stored text goes through `useRunError`,
 * the result decides the button's label, and the label decides whether there is an action at all.
 * Whether the details are open is kept as the id of the run they were opened for.
 */
import { useState } from "react";
import { openModelSettings } from "#client/outbox/retry-triggers.ts";
import { useI18n } from "#i18n/t.ts";
import type { NormalizedRunError } from "#shared/runs/run-errors.ts";
import type { LoadedRun } from "#shared/thread/loaded-thread.ts";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import type { RecoveryAction } from "./run-error-buttons.tsx";
import { runErrorActionLabel } from "./run-error-texts.ts";
import { useRunError } from "./run-error.ts";

export interface ThreadRunError {
  /** As the server stored it. */
  runError: string | null;
  normalizedRunError: NormalizedRunError | null;
  /** Null where nothing would help. */
  runErrorAction: RecoveryAction | null;
  detailsOpen: boolean;
  setDetailsOpen: (isOpen: boolean) => void;
}

/** What is to be said about the thread's last run, if it failed. */
export function useThreadRunError(
  run: LoadedRun | null | undefined,
  botId: string | undefined,
): ThreadRunError {
  const { t } = useI18n();
  const failed = run?.status === "failed" ? run : undefined;
  // An empty text becomes null as well, so nothing is described for it.
  const runError = failed?.error || null;
  // False keeps the end of a limit out of the headline.
  const normalizedRunError = useRunError(runError, false);
  // The details belong to one failure: those of the next one begin closed.
  const [openRun, setOpenRun] = useState<string>();
  // Setting state while rendering makes React render again before it draws the children, so the
  // old details don't flash up under a new failure. The first check ends the repetition.
  if (openRun !== undefined && openRun !== failed?.id) setOpenRun(undefined);
  const setDetailsOpen = (isOpen: boolean) => setOpenRun(isOpen ? failed?.id : undefined);

  const label = normalizedRunError && runErrorActionLabel(t, normalizedRunError);
  // The bot whose run failed comes before the thread's own, so its settings are the ones opened.
  const settingsBot = failed?.botId ?? botId;

  function recover() {
    setDetailsOpen(false);
    if (normalizedRunError?.recovery === "model" && settingsBot) {
      openInOwnSpace({
        pathname: "/bot-settings",
        params: { botId: settingsBot, focus: "model" },
      });
    } else {
      // A "model" recovery also ends here when no bot is known.
      openModelSettings();
    }
  }

  return {
    runError,
    normalizedRunError,
    runErrorAction: label ? { label, onPress: recover } : null,
    detailsOpen: openRun !== undefined,
    setDetailsOpen,
  };
}
