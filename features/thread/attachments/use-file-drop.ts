import { useIsFocused } from "expo-router";
import { useEffect, useEffectEvent } from "react";
import { type DropLimits, dropReceiver } from "#platform/pickers/file-drop.ts";
import { createDropTargets, type DropHandler } from "./drop-targets.ts";

const receiver = dropReceiver();
const addDropTarget = receiver && createDropTargets(receiver);

/** Takes the files that are dropped on the app while this screen has the focus. */
export function useFileDrop(key: string | undefined, handler: DropHandler, limits: DropLimits) {
  const { enabled, maxBytes, maxFiles } = limits;
  const isFocused = useIsFocused();
  const onDrop = useEffectEvent(handler);
  useEffect(() => {
    if (!key || !isFocused) return undefined;
    return addDropTarget?.(key, (drop) => onDrop(drop), { enabled, maxBytes, maxFiles });
  }, [key, isFocused, enabled, maxBytes, maxFiles]);
}
