import { createRest } from "#platform/input/press-guard.ts";
import { type GuardedAction, useGuardedAction } from "#ui/hooks/use-guarded-action.ts";

/** When one card comes or is answered, the others move, maybe under the finger that has answered it. */
const cards = createRest();

/** For what answers a bot. `place` changes when the buttons move or go. */
export const useAnswering = (place?: unknown): GuardedAction => useGuardedAction(place, cards);
