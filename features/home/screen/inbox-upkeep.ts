import { useCallback, useEffect } from "react";
import { registerPushToken } from "#client/notifications/push-token.ts";
import { onArchivedChatsChanged } from "#client/stores/archived-chats.ts";
import { useScreenFocused } from "#features/avatars/on-screen.tsx";
import { appState } from "#platform/app-state.ts";
import { forgetAppBadge } from "#ui/frame/app-badge.ts";
import { offerPasskeyOnce } from "#ui/sign-in/passkeys.ts";
import { loadActivityMode } from "./activity-mode.ts";
import { useForegroundPoll } from "./foreground-poll.ts";
import { type InboxStore, useInboxValue } from "./inbox-store.ts";
import { loadInbox } from "./load-inbox.ts";
import { refreshActivity } from "./refresh-activity.ts";

export const INBOX_POLL_INTERVAL_MS = 15_000;
export const ACTIVITY_POLL_INTERVAL_MS = 60_000;

/** Keeps the inbox up to date while it can be seen. Beside another screen that is always. */
export function useInboxUpkeep(store: InboxStore, hasSession: boolean): void {
  const isFocused = useScreenFocused();
  const isShown = hasSession && isFocused;
  const activityMode = useInboxValue(store, (state) => state.activityMode);
  const load = useCallback(() => loadInbox(store), [store]);
  const refresh = useCallback(() => refreshActivity(store), [store]);

  useEffect(() => {
    void loadActivityMode().then((isOn) => store.change({ activityMode: isOn }));
  }, [store]);
  usePasskeyOffer(
    useInboxValue(store, ({ me }) => me?.userId),
    isFocused,
  );
  // Before the polls: the count that they bring belongs to the new badge.
  useEffect(
    () =>
      appState.onChange((state) => {
        if (state === "active") forgetAppBadge();
      }),
    [],
  );
  useEffect(() => {
    if (hasSession) registerPushToken().catch(() => {});
  }, [hasSession]);
  useForegroundPoll(load, INBOX_POLL_INTERVAL_MS, isShown);
  useForegroundPoll(refresh, ACTIVITY_POLL_INTERVAL_MS, isShown && activityMode);
  // A chat that is archived or deleted on the screen beside the inbox doesn't wait for the poll.
  useEffect(
    () => (isShown ? onArchivedChatsChanged(() => void load()) : undefined),
    [isShown, load],
  );
}

function usePasskeyOffer(userId: string | undefined, isFocused: boolean) {
  useEffect(() => {
    if (userId === undefined || !isFocused) return undefined;
    let isShown = true;
    void offerPasskeyOnce(userId, () => isShown);
    return () => {
      isShown = false;
    };
  }, [userId, isFocused]);
}
