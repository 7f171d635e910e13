import { t } from "#i18n/t.ts";
import { clearAnnouncements } from "#platform/input/announce.ts";
import { networkCache } from "#platform/runtime/native-modules.ts";
import { fetchMobileJson } from "../api/fetch-json.ts";
import { captureApiRequestContext } from "../api/request-context.ts";
import { clearAppBadge } from "../notifications/app-badge.ts";
import {
  resumeLiveNotifications,
  stopLiveNotifications,
} from "../notifications/live-notifications.ts";
import { clearUnsentSends } from "../outbox/outbox.ts";
import { clearBotExports } from "../saved/bot-exports.ts";
import { clearOpenedFiles } from "../saved/opened-files.ts";
import { clearSavedChats } from "../saved/saved-chats.ts";
import { registerSessionBelongings } from "../session/belongings.ts";
import { forgetMe } from "../session/known-me.ts";
import { noteSession } from "../session/note-session.ts";
import { clearSessionToken } from "../session/session.ts";
import { clearSpace } from "../session/space.ts";
import { clearLastAnswers } from "../stores/last-answers.ts";
import { forgetLastBot } from "../stores/last-bot.ts";
import { type AuthTarget, postAuth } from "./auth-request.ts";

/**
 * What ends with a session, in this order, whoever ends it: the person, the server, or the next one
 * to sign in. `session/` itself adds the token, the name of the folder with the session's files, and
 * who the person was. Code that comes later than the first screen registers its own caches there.
 */
registerSessionBelongings({
  clearUnsentMessages: clearUnsentSends,
  clearCaches: [
    () => networkCache()?.clear(),
    forgetMe,
    clearLastAnswers,
    clearSavedChats,
    clearBotExports,
    clearOpenedFiles,
    clearAnnouncements,
    () => void clearAppBadge(),
  ],
  clearStoredChoices: forgetLastBot,
  liveNotifications: { resume: resumeLiveNotifications, stop: stopLiveNotifications },
});

/**
 * Works without the server: only what this device can't forget makes it fail. False when the session
 * ended otherwise while the server was slow to answer: the next person may have signed in since.
 */
export async function signOut(): Promise<boolean> {
  const isSameSession = noteSession();
  await captureApiRequestContext()
    .then(sayGoodbye)
    .catch(() => {});
  if (!isSameSession()) return false;
  if (!(await forgetSession())) throw new Error(t("Could not clear the local session"));
  return true;
}

/** False when the device still holds the token or the space. */
export async function forgetSession(): Promise<boolean> {
  const isSignedOut = await clearSessionToken();
  return (await clearSpace()) && isSignedOut;
}

/**
 * Ends the notifications to this device, and the session. The server may be one that the app has left
 * already, so this is no `rpc`, which speaks for the session of now. Never fails.
 */
export async function sayGoodbye(target: AuthTarget): Promise<void> {
  const unregister = {
    method: "POST",
    headers: { "content-type": "application/json", origin: "tovela://", ...target.headers },
    body: JSON.stringify({ json: {} }),
  };
  const path = "rpc/notifications/unregisterPush";
  const isAnswered = await fetchMobileJson(`${target.apiBase}/${path}`, unregister, null).then(
    () => true,
    () => false,
  );
  const ended = postAuth(target, "sign-out").catch(() => {});
  // Nobody waits for a second time-out: the request goes its way alone.
  if (isAnswered) await ended;
}
