/*
 * Runs the side effects of coming to a chat: clearing its notifications, setting the focus prompt,
 * remembering the bot, refreshing the mention bots and marking messages read. Each effect has its
 * own dependencies, so a thread id that becomes known late clears notifications without repeating
 * the focus work.
 */
import { useNavigation } from "expo-router";
import { useEffect } from "react";
import { dismissThreadNotifications } from "#client/notifications/thread-notifications.ts";
import { saveLastBotId } from "#client/stores/last-bot.ts";
import { appState } from "#platform/runtime/app-state.ts";
import { cancelFocusPrompt, focusPromptThreadActive } from "./focus-prompt.ts";
import { useOpenNotificationThread } from "./use-open-notification-thread.ts";

export interface ThreadFocusOptions {
  botId: string | undefined;
  readOnly: boolean;
  focused: boolean;
  notificationThreadId: string | undefined;
  /**
   * This and the next function are effect dependencies: a new identity on each render would repeat
   * the focus work each time.
   */
  refreshMentionBots: () => Promise<void>;
  markReadIfVisible: () => void;
}

/** What is to be done whenever the person comes to the chat. */
export function useThreadFocus(options: ThreadFocusOptions): void {
  const { botId, readOnly, focused, notificationThreadId } = options;
  const { refreshMentionBots, markReadIfVisible } = options;
  const navigation = useNavigation();

  useEffect(() => {
    // App state and focus are read when the effect runs. A change of either doesn't by itself run
    // it again.
    if (!notificationThreadId || appState.current() !== "active" || !navigation.isFocused()) return;
    dismissThreadNotifications({ threadId: notificationThreadId }).catch(() => {});
  }, [botId, notificationThreadId, navigation]);

  // The cleanup gets the old id, so switching from "b1" to "b2" cancels the prompt of "b1", as
  // does unmounting.
  useEffect(() => (botId ? () => cancelFocusPrompt(botId) : undefined), [botId]);

  useEffect(() => {
    if (!focused) return;
    if (botId && !readOnly) {
      focusPromptThreadActive(botId);
      saveLastBotId(botId).catch(() => {}); // then settings open with another bot
    } else {
      cancelFocusPrompt();
    }
    void refreshMentionBots();
    markReadIfVisible();
  }, [focused, botId, readOnly, refreshMentionBots, markReadIfVisible]);

  useOpenNotificationThread({ botId, threadId: notificationThreadId, markReadIfVisible });
}
