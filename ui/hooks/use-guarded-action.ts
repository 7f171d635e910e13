/*
 * Joins an action with a press guard: `isResting` comes from `usePressGuard`, and the rest is
 * passed on from `useAction` unchanged.
 */
import { type Rest, usePressGuard } from "#platform/input/press-guard.ts";
import { type Action, useAction } from "./use-action.ts";

export interface GuardedAction extends Action {
  isResting: boolean;
}

/** `useAction` for what `usePressGuard` is for. */
export function useGuardedAction(place?: unknown, shared?: Rest): GuardedAction {
  const action = useAction();
  return { ...action, isResting: usePressGuard(place, shared) };
}
