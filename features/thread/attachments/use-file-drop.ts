/*
 * Ties a drop target to the key and focus of a screen. One effect adds and removes the target, and
 * a second keeps its limits current without adding it anew, which would change its place among the
 * targets.
 */
import { useIsFocused } from "expo-router";
import { useEffect, useEffectEvent, useRef } from "react";
import type { DropLimits } from "#platform/pickers/file-drop.ts";
import { addDropTarget, type DropHandler, type DropTarget } from "./drop-targets.ts";

/** Takes the files that are dropped on the app while this screen has the focus. */
export function useFileDrop(key: string | undefined, handler: DropHandler, limits: DropLimits) {
  const { enabled, maxBytes, maxFiles } = limits;
  const isFocused = useIsFocused();
  const onDrop = useEffectEvent(handler);
  const target = useRef<DropTarget>(undefined);
  useEffect(() => {
    if (!key || !isFocused) return undefined;
    target.current = addDropTarget(key, (drop) => onDrop(drop));
    // The target is itself the function that removes it, so it serves as the cleanup.
    return target.current;
  }, [key, isFocused]);
  // Must stay below the effect above: a new target starts with the default limits and gets the
  // real ones here, hence `key` and `isFocused` among the dependencies.
  useEffect(
    () => target.current?.update({ enabled, maxBytes, maxFiles }),
    [key, isFocused, enabled, maxBytes, maxFiles],
  );
}
