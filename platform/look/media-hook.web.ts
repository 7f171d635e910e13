import { useSyncExternalStore } from "react";

/** Makes a hook that says whether the page meets a condition of the style sheet's "@media". */
export function mediaHook(condition: string): () => boolean {
  // There is none where a page is rendered ahead of time.
  const query = globalThis.window?.matchMedia(condition);
  function subscribe(listener: () => void) {
    query?.addEventListener("change", listener);
    return () => query?.removeEventListener("change", listener);
  }
  const isMet = () => query?.matches ?? false;
  return function useMedia() {
    return useSyncExternalStore(subscribe, isMet, () => false);
  };
}
