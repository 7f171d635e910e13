import type { AppStateName, AppStateWatch } from "./app-state.ts";

export type * from "./app-state.ts";

/** A tab that nobody sees is in the background. Tests without a page count as active. */
const state = (): AppStateName =>
  globalThis.document?.visibilityState === "hidden" ? "background" : "active";

export const appState: AppStateWatch = {
  current: state,
  onChange(listener) {
    const tell = () => listener(state());
    globalThis.document?.addEventListener("visibilitychange", tell);
    return () => globalThis.document?.removeEventListener("visibilitychange", tell);
  },
};
