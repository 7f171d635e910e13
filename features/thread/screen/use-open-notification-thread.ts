/*
 * Keeps the notification client told which thread is on view. Focus and app state change
 * independently, so one effect follows each, and a thread is named only when the screen has focus
 * and the app is active.
 */
import { useFocusEffect, useNavigation } from "expo-router";
import { useCallback, useEffect } from "react";
import {
  type NotificationTarget,
  setOpenNotificationThread,
} from "#client/notifications/thread-notifications.ts";
import { appState } from "#platform/runtime/app-state.ts";

const tell = (target: NotificationTarget | null) =>
  void setOpenNotificationThread(target).catch(() => {}); // then a notice comes too many

const targetOf = (botId: string | undefined, threadId: string): NotificationTarget => ({
  ...(botId && { botId }),
  threadId,
});

export interface OpenNotificationThreadOptions {
  botId: string | undefined;
  threadId: string | undefined;
  markReadIfVisible: () => void;
}

/** No notice comes up for the chat that the person is looking at. */
export function useOpenNotificationThread(options: OpenNotificationThreadOptions): void {
  const { botId, threadId, markReadIfVisible } = options;
  const navigation = useNavigation();
  useFocusEffect(
    useCallback(() => {
      // A screen can gain focus while the app isn't active; the listener below then names the
      // thread later.
      if (threadId && appState.current() === "active") tell(targetOf(botId, threadId));
      return () => tell(null);
    }, [botId, threadId]),
  );
  useEffect(
    () =>
      appState.onChange((state) => {
        // A chat beneath another screen stays mounted and hears this too, so without isFocused it
        // would name itself and mark its messages read.
        if (state !== "active") {
          tell(null);
        } else if (threadId && navigation.isFocused()) {
          tell(targetOf(botId, threadId));
          markReadIfVisible();
        }
      }),
    [botId, threadId, navigation, markReadIfVisible],
  );
}
