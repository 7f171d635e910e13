export const RING_ON_ARRIVAL_WINDOW_MS = 10_000;

let ring: { botId: string; at: number } | undefined;

/** The bot's chat starts a call as soon as it opens. */
export function ringOnArrival(botId: string, at: number = Date.now()): void {
  ring = { botId, at };
}

/** Whether to call the bot whose chat has opened. Forgets the ring in any case. */
export function takeRingOnArrival(botId: string, at: number = Date.now()): boolean {
  const taken = ring;
  ring = undefined;
  return taken?.botId === botId && at - taken.at <= RING_ON_ARRIVAL_WINDOW_MS;
}
