import { useEffect, useState } from "react";
import { DOUBLE_TAP_MS } from "#ui/controls/double-tap.ts";
import { type Action, useAction } from "#ui/hooks/use-action.ts";

/** Whoever answered longer ago has stopped pressing. */
const JUST_NOW_MS = 3000;

/** Infinite while an answer is on its way: impatient people press on for as long as it takes. */
let answeredAt = -Infinity;
const followsAnswer = () => performance.now() - answeredAt < JUST_NOW_MS;

interface Answering extends Action {
  /** While an answer is on its way, and while the card is too new to have been read. */
  isInactive: boolean;
}

/**
 * `useAction` for what answers a bot. Its next question may come to stand under the finger that has
 * just answered one, and the second half of a double tap would answer it unread.
 */
export function useAnswering(): Answering {
  const action = useAction();
  const [isTooNew, setTooNew] = useState(followsAnswer);
  useEffect(() => {
    const timer = setTimeout(() => setTooNew(false), DOUBLE_TAP_MS);
    return () => clearTimeout(timer);
  }, []);

  const run: Action["run"] = async (work, options) => {
    answeredAt = Infinity;
    await action.run(work, options);
    answeredAt = performance.now();
  };

  return { ...action, run, isInactive: action.isBusy || isTooNew };
}
