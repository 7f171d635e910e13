import type { Me } from "#contract/account/me.ts";
import { createStore } from "#shared/state/store.ts";
import { createTurns } from "#shared/state/turns.ts";
import { isSessionCurrent, type SessionNote } from "./note-session.ts";
import { currentApiBase } from "./server.ts";

const latest = createStore<{ me: Me; asked: SessionNote } | undefined>(undefined);
const renames = createTurns();

/**
 * What the server last said about the account, whoever asked. Nothing for another session, server or
 * selected space than that of the question.
 */
export function knownMe(): Me | undefined {
  const last = latest.read();
  return last && isSessionCurrent(last.asked) ? last.me : undefined;
}

/** The same in every space, so it is known before the selected one has been asked. */
export function isManagedService(): boolean {
  const { me, asked } = latest.read() ?? {};
  return me?.commercialMode === true && asked?.apiBase === currentApiBase();
}

export const subscribeKnownMe = latest.subscribe;

export const forgetMe = (): void => latest.set(undefined);

/** Call before asking. The function returned says whether the answer can have the name of now. */
export const noteName = renames.note;

/** An answer that concerns another space than the selected one, such as for its settings, is no news. */
export function noteMe(me: Me, asked: SessionNote): void {
  if (isSessionCurrent(asked)) latest.set({ me, asked });
}

/** Call when the server has stored the name. */
export function renameMe(name: string): void {
  renames.cancel();
  const last = latest.read();
  if (last) latest.set({ ...last, me: { ...last.me, name } });
}
