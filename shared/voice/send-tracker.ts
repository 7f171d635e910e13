/** Keeps the end of a call behind its last message: one that came later would open the call anew. */
export function createCallSendTracker() {
  const running = new Map<string, Set<Promise<unknown>>>();
  return {
    /** Returns the function to call when the send has settled. */
    track(callId: string, send: Promise<unknown>): () => void {
      const sends = running.get(callId) ?? new Set();
      running.set(callId, sends.add(send));
      return () => {
        if (sends.delete(send) && sends.size === 0) running.delete(callId);
      };
    },
    closeAfterSends(callId: string, close: () => unknown): void {
      const sends = running.get(callId);
      const closeQuietly = async () => {
        if (sends) await Promise.allSettled(sends);
        await close();
      };
      closeQuietly().catch(() => {});
    },
  };
}
