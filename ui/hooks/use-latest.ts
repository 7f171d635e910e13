import { useCallback, useLayoutEffect, useRef, useState } from "react";

/**
 * A function that gives what the component was last drawn with, for work that outlasts a drawing. It
 * stays the same. Not a ref: the compiler knows only those from `useRef`, and would draw the component
 * again whenever `current` is another one.
 */
export function useLatest<Value>(value: Value): () => Value {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return useCallback(() => latest.current, []);
}

/**
 * The same functions for as long as the component lives, so that nothing is drawn again for them.
 * Each does what the one of its name would do that was given last. None may be missing at first.
 */
export function useStableActions<
  Actions extends { [Name in keyof Actions]: (...given: never[]) => unknown },
>(actions: Actions): Actions {
  const latest = useLatest(actions);
  const [stable] = useState(() => {
    const forward = (name: string) => [name, (...given: unknown[]) => call(latest(), name, given)];
    // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- under each name its own function
    return Object.fromEntries(Object.keys(actions).map(forward)) as Actions;
  });
  return stable;
}

const call = (actions: object, name: string, given: unknown[]): unknown =>
  Reflect.apply(Reflect.get(actions, name), actions, given);
