import { currentApiBase, subscribeApiBase } from "./server.ts";
import { currentSessionGeneration, subscribeSessionGeneration } from "./session.ts";
import { onSpaceSelected, selectedSpaceId } from "./space.ts";

export interface SessionNote {
  sessionGeneration: number;
  apiBase: string;
  /** The selected space; null when the server picks it. */
  selectionId: string | null;
}

/** Whether the session is still the noted one; also the server and the space, where they are given. */
export const isSessionCurrent = ({
  sessionGeneration,
  apiBase = currentApiBase(),
  selectionId = selectedSpaceId(),
}: Pick<SessionNote, "sessionGeneration"> & Partial<SessionNote>): boolean =>
  sessionGeneration === currentSessionGeneration() &&
  apiBase === currentApiBase() &&
  selectionId === selectedSpaceId();

let last: SessionNote | undefined;

/** The same record until server, session or space change. */
export function currentSession(): SessionNote {
  if (last && isSessionCurrent(last)) return last;
  last = {
    sessionGeneration: currentSessionGeneration(),
    apiBase: currentApiBase(),
    selectionId: selectedSpaceId(),
  };
  return last;
}

/** Hears of every change of server, session and selected space. */
export function subscribeSession(listener: () => void): () => void {
  const ends = [subscribeApiBase, subscribeSessionGeneration, onSpaceSelected].map((subscribe) =>
    subscribe(listener),
  );
  return () => ends.forEach((end) => end());
}

/**
 * Call before waiting for something. The function returned says whether this is still the same
 * session at the same server, and with `space` also whether the same space is still selected.
 */
export function noteSession({ server = true, space = false } = {}): () => boolean {
  const { sessionGeneration, apiBase, selectionId } = currentSession();
  const note = { sessionGeneration, ...(server && { apiBase }), ...(space && { selectionId }) };
  return () => isSessionCurrent(note);
}
