import { useContext, useState, useSyncExternalStore } from "react";
import {
  currentSession,
  type SessionNote,
  subscribeSession,
} from "#client/session/note-session.ts";
import { ScreenOpenContext, useInSpace } from "./leaving.ts";

/**
 * The server, session and space to which a screen's data belongs. A chat of another space may lie on
 * top of the screen: until its own one is selected again, the screen keeps what it shows.
 */
export function useSession(): SessionNote {
  const now = useSyncExternalStore(subscribeSession, currentSession);
  const isOpen = useContext(ScreenOpenContext);
  const isShown = useInSpace() && isOpen;
  const [shown, setShown] = useState(now);
  if (isShown && shown !== now) setShown(now);
  const isSameSession =
    shown.apiBase === now.apiBase && shown.sessionGeneration === now.sessionGeneration;
  return !isShown && isSameSession ? shown : now;
}
