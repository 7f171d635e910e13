/** A thread, and the number of the last event that a state of it includes. */
export interface ThreadPosition {
  threadId: string;
  cursor: number;
}

export interface StreamEvent {
  type: string;
  seq: number;
  threadId: string;
}

export interface EventReceiver<Head, Event> {
  currentSnapshot: () => ThreadPosition | null | undefined;
  /** Called first for an event whose effects are due. */
  beforeEvent?: (event: Event) => void;
  /** Folds an event into the caller's snapshot. */
  applyEvent: (event: Event) => void;
  /** Delivers an event's effects, such as a sound or a notification. */
  onEvent: (event: Event, head: Head) => void;
}

type Phase =
  /** The snapshot is behind the head: events have their effects, and are not applied. */
  | { phase: "snapshot" }
  /** A refreshed snapshot is in place, and the stream is read again from an earlier point. */
  | { phase: "replay"; projectionFloor: number; suppressEffectsThrough: number }
  | { phase: "live" };

/** Sees to it that no event is applied twice and no effect shown twice, also across a replay. */
export function createEventDelivery<Head extends ThreadPosition, Event extends StreamEvent>(
  head: Head,
  receiver: EventReceiver<Head, Event>,
) {
  let subscribeCursor = head.cursor;
  let effectsCursor = head.cursor;
  const first = receiver.currentSnapshot();
  const isAtHead = first?.threadId === head.threadId && first.cursor >= head.cursor;
  let phase: Phase = isAtHead ? { phase: "live" } : { phase: "snapshot" };

  return {
    /** Where the next stream opens. */
    cursor: () => subscribeCursor,
    isBehind: () => phase.phase === "snapshot",

    /** Takes up the caller's snapshot, if it was behind and is now of this thread. */
    beginReplay(): boolean {
      const snapshot = receiver.currentSnapshot();
      if (phase.phase !== "snapshot" || snapshot?.threadId !== head.threadId) return false;
      phase = {
        phase: "replay",
        projectionFloor: snapshot.cursor,
        suppressEffectsThrough: effectsCursor,
      };
      subscribeCursor = Math.min(snapshot.cursor, effectsCursor);
      return true;
    },

    deliver(event: Event) {
      const { seq } = event;
      subscribeCursor = Math.max(subscribeCursor, seq);
      const replay = phase.phase === "replay" ? phase : undefined;
      const hasEffects = !replay || seq > replay.suppressEffectsThrough;
      if (hasEffects) receiver.beforeEvent?.(event);
      const snapshot = receiver.currentSnapshot();
      if (replay && snapshot?.threadId === head.threadId) {
        replay.projectionFloor = Math.max(replay.projectionFloor, snapshot.cursor);
      }
      const isNew = replay ? seq > replay.projectionFloor : phase.phase === "live";
      if (isNew && snapshot?.threadId === event.threadId) receiver.applyEvent(event);
      if (hasEffects) {
        receiver.onEvent(event, head);
        effectsCursor = Math.max(effectsCursor, seq);
      }
      if (replay && seq >= Math.max(replay.projectionFloor, replay.suppressEffectsThrough)) {
        phase = { phase: "live" };
      }
    },
  };
}
