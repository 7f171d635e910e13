import { isSessionCurrent } from "../session/note-session.ts";
import { currentApiBase } from "../session/server.ts";
import { currentSessionGeneration } from "../session/session.ts";
import { spaceSelectionGeneration } from "../session/space.ts";
import { newMobileAvatarSnapshotRequest } from "../thread/activity-feed.ts";
import type { ApiRequestContext } from "./request-context.ts";

/** While a call waits, the person may sign out, change the server or choose another space. */
export interface Moment {
  apiBase: string;
  sessionGeneration: number;
  selectionGeneration: number;
  /** Puts the answers of "threads/get" in the order in which they were asked for. */
  snapshotOrder?: number;
}

export const noteMoment = (procedure: string, context?: ApiRequestContext): Moment => ({
  apiBase: context?.apiBase ?? currentApiBase(),
  sessionGeneration: currentSessionGeneration(),
  selectionGeneration: spaceSelectionGeneration(),
  ...(procedure === "threads/get" && { snapshotOrder: newMobileAvatarSnapshotRequest() }),
});

export const isMomentCurrent = ({ apiBase, sessionGeneration }: Moment): boolean =>
  isSessionCurrent({ apiBase, sessionGeneration });
