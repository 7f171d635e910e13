interface Playback {
  /** How many pieces wait to be played. */
  pending: number;
  /** The server sends no more of it. */
  ended: boolean;
  cancelled: boolean;
  acked: boolean;
}

/** Calls `acknowledge` once for each spoken response that was heard to its end. */
export function createVoicePlayback(acknowledge: (responseId: string) => void) {
  const playbacks = new Map<string, Playback>();

  function playbackOf(id: string): Playback {
    const known = playbacks.get(id) ?? { pending: 0, ended: false, cancelled: false, acked: false };
    playbacks.set(id, known);
    return known;
  }

  function settle(id: string) {
    const playback = playbackOf(id);
    if (!playback.ended || playback.pending > 0 || playback.cancelled || playback.acked) return;
    playback.acked = true;
    acknowledge(id);
  }

  return {
    /** False when the response is over, so that the piece doesn't count. */
    enqueue(id: string): boolean {
      const playback = playbackOf(id);
      if (playback.cancelled || playback.acked) return false;
      playback.pending += 1;
      return true;
    },
    played(id: string) {
      const playback = playbackOf(id);
      playback.pending = Math.max(0, playback.pending - 1);
      settle(id);
    },
    end(id: string) {
      playbackOf(id).ended = true;
      settle(id);
    },
    interrupt(id: string) {
      playbackOf(id).cancelled = true;
    },
  };
}
