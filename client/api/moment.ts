import type { ProcedureName } from "#contract/catalogue/procedures.ts";
import { noteName } from "../session/known-me.ts";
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
  /** For "me": false once the person has changed their name. */
  isNameCurrent?: () => boolean;
}

export const noteMoment = (procedure: ProcedureName, context?: ApiRequestContext): Moment => ({
  apiBase: context?.apiBase ?? currentApiBase(),
  sessionGeneration: currentSessionGeneration(),
  selectionGeneration: spaceSelectionGeneration(),
  ...(procedure === "threads/get" && { snapshotOrder: newMobileAvatarSnapshotRequest() }),
  ...(procedure === "me" && { isNameCurrent: noteName() }),
});

export const isMomentCurrent = ({ apiBase, sessionGeneration }: Moment): boolean =>
  isSessionCurrent({ apiBase, sessionGeneration });
