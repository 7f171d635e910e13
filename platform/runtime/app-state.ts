import { AppState } from "react-native";

/** "inactive" is a moment between the two, such as an incoming call. */
export type AppStateName = "active" | "inactive" | "background" | "unknown";

export interface AppStateWatch {
  current(): AppStateName;
  /** Returns what ends the watch. */
  onChange(listener: (state: AppStateName) => void): () => void;
}

const named = (state: string | null | undefined): AppStateName =>
  state === "active" || state === "inactive" || state === "background" ? state : "unknown";

export const appState: AppStateWatch = {
  current: () => named(AppState.currentState),
  onChange(listener) {
    const subscription = AppState.addEventListener("change", (state) => listener(named(state)));
    return () => subscription.remove();
  },
};

/** For calls and recordings: a phone takes the microphone from an app that isn't in front. */
export const microphoneState: AppStateWatch = appState;
