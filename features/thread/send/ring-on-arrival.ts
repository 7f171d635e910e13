import { useSyncExternalStore } from "react";
import { createStore } from "#shared/state/store.ts";

export const RING_ON_ARRIVAL_WINDOW_MS = 10_000;

const ring = createStore<{ botId: string; at: number } | undefined>(undefined);

/** The bot's chat starts a call at once, or as soon as it opens. */
export const ringOnArrival = (botId: string, at = Date.now()): void => ring.set({ botId, at });

export const useRing = () => useSyncExternalStore(ring.subscribe, ring.read);

/** Whether to call this bot, whose chat is open. Forgets the ring, whoever it is for. */
export function takeRingOnArrival(botId: string, now = Date.now()): boolean {
  const taken = ring.read();
  ring.set(undefined);
  return taken?.botId === botId && now - taken.at <= RING_ON_ARRIVAL_WINDOW_MS;
}
