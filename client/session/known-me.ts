import type { Me } from "#contract/account/me.ts";
import { isSessionCurrent, type SessionNote } from "./note-session.ts";

let latest: { me: Me; asked: SessionNote } | undefined;

/**
 * What the server last said about the account, whoever asked. Nothing for another session, server or
 * selected space than that of the question.
 */
export const knownMe = (): Me | undefined =>
  latest && isSessionCurrent(latest.asked) ? latest.me : undefined;

export function forgetMe(): void {
  latest = undefined;
}

/** An answer that concerns another space than the selected one, such as for its settings, is no news. */
export function noteMe(me: Me, asked: SessionNote): void {
  if (isSessionCurrent(asked)) latest = { me, asked };
}
