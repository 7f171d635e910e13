import { createStore } from "#shared/state/store.ts";

const reachable = createStore(true);

/** As the last answer or failure showed it. */
export const isServerReachable = reachable.read;
export const noteServerReachable = reachable.set;
export const subscribeServerReachable = reachable.subscribe;
