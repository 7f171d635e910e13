import { sessionSaveErrorText } from "#client/errors/error-text.ts";
import { noteSession } from "#client/session/note-session.ts";
import { currentApiBase } from "#client/session/server.ts";
import {
  currentSessionGeneration,
  renewSessionTokenIfCurrent,
  replaceSessionTokenIfCurrent,
} from "#client/session/session.ts";
import { clearSpace } from "#client/session/space.ts";
import { t } from "#i18n/t.ts";

/**
 * The server and the session at the start of a flow that leads through other programs: while people
 * are there, much can happen here.
 */
export function captureSession() {
  const apiBase = currentApiBase();
  const generation = currentSessionGeneration();
  const isCurrent = noteSession();

  /** Fails once either has changed. */
  function check() {
    if (!isCurrent()) throw new Error(t("Could not continue"));
  }

  /** False when the session changed just now. Another person starts without a space. */
  async function store(token: string, isSamePerson = false): Promise<boolean> {
    check();
    try {
      if (isSamePerson) return await renewSessionTokenIfCurrent(generation, token);
      if (!(await clearSpace())) {
        throw new Error(t("Could not save your sign-in on this device. Try again."));
      }
      return await replaceSessionTokenIfCurrent(generation, token);
    } catch (error) {
      throw new Error(sessionSaveErrorText(error), { cause: error });
    }
  }

  return { apiBase, check, store };
}
