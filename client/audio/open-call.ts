import { useSyncExternalStore } from "react";
import { createStore } from "#shared/state/store.ts";

const store = createStore(false);

/**
 * Whether a hands-free call runs. It shares the audio with nobody's clip: its microphone would take
 * one for the person's words.
 */
export const isCallOpen = store.read;
export const setCallOpen = store.set;
export const subscribeOpenCall = store.subscribe;
export const useCallOpen = (): boolean => useSyncExternalStore(store.subscribe, store.read);
