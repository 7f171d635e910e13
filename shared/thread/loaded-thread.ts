import type { ProductEvent } from "#contract/messages/events.ts";
import type { ThreadMessage, ThreadSnapshot } from "#contract/messages/message.ts";
import type { Run } from "#contract/messages/runs.ts";

/** A message as the client holds it. What it builds from events has no place in the thread yet. */
export type LoadedMessage = Pick<ThreadMessage, "id" | "role" | "blocks"> & Partial<ThreadMessage>;

/** Built from events while a run lasts: its reply so far, or the state of one of its subagents. */
export type LiveThreadMessage = Omit<LoadedMessage, "seq"> & { role: "bot" };

/** A run as the client knows it: events tell less about it than a snapshot does. */
export type LoadedRun = Pick<Run, "id" | "status"> & Partial<Run>;

/** A thread's snapshot, kept up to date by its events. One read from disk has no cursor. */
export type LoadedThread = Omit<ThreadSnapshot, "cursor" | "messages" | "run" | "activeRuns"> & {
  cursor?: number;
  messages: LoadedMessage[];
  run: LoadedRun | null;
  activeRuns?: LoadedRun[];
};

/** What folding needs of an event. */
export type ThreadEvent = Pick<ProductEvent, "type"> & Partial<ProductEvent>;

export type EventPayload = Readonly<Record<string, unknown>>;
