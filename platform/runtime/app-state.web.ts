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

/** People look something up in another tab while they talk, and this one goes on hearing them. */
export const microphoneState: AppStateWatch = {
  current: () => "active",
  onChange: () => () => {},
};
