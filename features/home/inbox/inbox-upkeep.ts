import { useCallback, useEffect } from "react";
import { isServerReachable, subscribeServerReachable } from "#client/api/reachability.ts";
import { forgetAppBadge } from "#client/notifications/app-badge.ts";
import { registerPushToken } from "#client/notifications/push-token.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { onSpaceSelected } from "#client/session/space.ts";
import { onChatNews } from "#client/stores/chat-news.ts";
import { useScreenFocused } from "#features/avatars/on-screen.tsx";
import { appState } from "#platform/runtime/app-state.ts";
import { atRest } from "#platform/runtime/at-rest.ts";
import { createRefreshCoalescer } from "#shared/net/refresh-coalescer.ts";
import { useForegroundPoll } from "#ui/hooks/use-foreground-poll.ts";
import { offerPasskeyOnce } from "#ui/sign-in/passkeys.ts";
import { loadActivityMode } from "./activity-mode.ts";
import { askForLoad } from "./ask-for-load.ts";
import { type InboxStore, useInboxValue } from "./inbox-store.ts";
import { clearActivity, refreshActivity } from "./refresh-activity.ts";

export const INBOX_POLL_INTERVAL_MS = 15_000;
export const ACTIVITY_POLL_INTERVAL_MS = 60_000;
const NEWS_WAIT_MS = 200;

/** Keeps the inbox up to date while it can be seen. Beside another screen that is always. */
export function useInboxUpkeep(store: InboxStore, isSignedIn: boolean | undefined): void {
  const isFocused = useScreenFocused();
  const hasSession = isSignedIn === true;
  const isShown = hasSession && isFocused;
  const activityMode = useInboxValue(store, (state) => state.activityMode);
  const load = useCallback(() => askForLoad(store), [store]);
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
  // The first load doesn't wait for the screen: the server can answer while that is being drawn.
  const poll = async () => (await loadSessionToken()) !== "" && load();
  const retries = useInboxValue(store, (state) => state.retries);
  // The search lists these chats too, and a link may open it before the inbox was ever seen.
  const isWanted = useInboxValue(store, ({ me }) => me === null) || isFocused;
  useForegroundPoll(poll, INBOX_POLL_INTERVAL_MS, isSignedIn !== false && isWanted, retries);
  useForegroundPoll(refresh, ACTIVITY_POLL_INTERVAL_MS, isShown && activityMode);
  // The listed runs lead to chats of the space that was left.
  useEffect(
    () =>
      onSpaceSelected(() => {
        clearActivity(store);
        if (isShown) void refresh();
      }),
    [store, isShown, refresh],
  );
  useInboxNews(store, load, isSignedIn !== false, isShown);
}

/** What the list shows sooner than the next poll would. */
function useInboxNews(
  store: InboxStore,
  load: () => Promise<unknown>,
  isEnabled: boolean,
  isShown: boolean,
) {
  // Also from behind a chat: whoever comes back finds the list as they left the chat. There it waits
  // for a quiet moment, since news come when the chat has most to draw.
  useEffect(() => {
    if (!isEnabled) return undefined;
    if (isShown) return onChatNews(() => void load());
    const later = createRefreshCoalescer(load, () => atRest(NEWS_WAIT_MS));
    const stop = onChatNews(() => void later.invalidate());
    return () => {
      stop();
      later.dispose();
    };
  }, [isEnabled, isShown, load]);

  useEffect(() => {
    if (!isShown) return undefined;
    return subscribeServerReachable(() => {
      const { failure, isLoading } = store.read();
      if (isServerReachable() && failure && !isLoading) void load();
    });
  }, [store, load, isShown]);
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
