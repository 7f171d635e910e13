import { activateKeepAwakeAsync, deactivateKeepAwake } from "expo-keep-awake";

/** Keeps the screen on, where the device allows it. Returns what ends that. */
export function keepAwake(tag: string): () => void {
  const activated = activateKeepAwakeAsync(tag);
  activated.catch(() => {});
  return () => void activated.then(() => deactivateKeepAwake(tag)).catch(() => {});
}
