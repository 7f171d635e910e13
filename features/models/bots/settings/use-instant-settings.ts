/*
 * Gives each of five bot settings a queue of its own, which sends a new value without waiting for
 * "Save". The queues share one way of saving: it clears the last error, sends just the changed
 * field through `updateBot`, and reports a failure through the form that the caller passed in. Bot
 * id and setting name together form each queue's key, so that neither two bots nor two settings
 * share one.
 */
import { type BotChanges, updateBot } from "#client/chats/chat-operations.ts";
import type { Bot } from "#contract/bots/bot.ts";
import { useI18n } from "#i18n/t.ts";
import type { Action } from "#ui/hooks/use-action.ts";
import { useQueuedSave } from "#ui/saving/use-queued-save.ts";

/** The settings that are stored as soon as they change. They start from the first `bot` given. */
export function useInstantSettings(
  bot: Bot,
  { setError, tell }: Pick<Action, "setError" | "tell">,
) {
  const { t } = useI18n();
  const saving = <Value>(changesTo: (value: Value) => BotChanges) => ({
    save(value: Value) {
      setError(undefined);
      return updateBot(bot, changesTo(value));
    },
    onError: (failure: unknown) => tell(failure, { fallback: t("Could not save bot") }),
  });
  // A bot without a stored value counts as notifying, while the two permissions below count as not
  // given.
  const notify = bot.notifyOnFinish ?? true;
  const crossSpace = bot.crossSpaceCommunication ?? false;
  const managesBots = bot.fleetManagement ?? false;
  return {
    name: useQueuedSave(
      `${bot.id} name`,
      bot.name,
      saving((name) => ({ name })),
    ),
    title: useQueuedSave(
      `${bot.id} title`,
      bot.title,
      saving((title) => ({ title })),
    ),
    notify: useQueuedSave(
      `${bot.id} notify`,
      notify,
      saving((notifyOnFinish) => ({ notifyOnFinish })),
    ),
    crossSpace: useQueuedSave(
      `${bot.id} crossSpace`,
      crossSpace,
      saving((crossSpaceCommunication) => ({ crossSpaceCommunication })),
    ),
    managesBots: useQueuedSave(
      `${bot.id} managesBots`,
      managesBots,
      saving((fleetManagement) => ({ fleetManagement })),
    ),
  };
}
