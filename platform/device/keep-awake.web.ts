/** Keeps the screen on, where the browser allows it. Returns what ends that. */
export function keepAwake(_tag: string): () => void {
  const lock = navigator.wakeLock?.request("screen").catch(() => undefined);
  return () => void lock?.then((held) => held?.release()).catch(() => {});
}
