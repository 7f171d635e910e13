import { useState, useSyncExternalStore } from "react";
import { type BotChanges, updateBot } from "#client/chats/chat-operations.ts";
import type { Bot } from "#contract/bots/bot.ts";
import { useI18n } from "#i18n/t.ts";
import { createStore, type Store } from "#shared/state/store.ts";
import type { Action } from "#ui/hooks/use-action.ts";
import { createQueuedSave, type QueuedSave } from "#ui/saving/queued-save.ts";

/** The settings that are stored as soon as they change. They start from the first `bot` given. */
export function useInstantSettings(bot: Bot, tell: Action["tell"]) {
  const { t } = useI18n();
  const botId = bot.id;
  const save = (changes: BotChanges) => updateBot(bot, changes);
  const fail = (failure: unknown) => tell(failure, { fallback: t("Could not save bot") });
  return {
    name: useSavedAtOnce(`${botId} name`, bot.name, (name) => save({ name }), fail),
    title: useSavedAtOnce(`${botId} title`, bot.title, (title) => save({ title }), fail),
    notify: useSavedAtOnce(
      `${botId} notify`,
      bot.notifyOnFinish ?? true,
      (notifyOnFinish) => save({ notifyOnFinish }),
      fail,
    ),
    crossSpace: useSavedAtOnce(
      `${botId} crossSpace`,
      bot.crossSpaceCommunication ?? false,
      (crossSpaceCommunication) => save({ crossSpaceCommunication }),
      fail,
    ),
    managesBots: useSavedAtOnce(
      `${botId} managesBots`,
      bot.fleetManagement ?? false,
      (fleetManagement) => save({ fleetManagement }),
      fail,
    ),
  };
}

interface SavedValue<Value> extends Pick<QueuedSave<Value>, "update" | "flush"> {
  shown: Store<Value>;
}

/** While they are being saved: the server would answer a new visit with the value from before. */
const running = new Map<string, unknown>();

function useSavedAtOnce<Value>(
  name: string,
  initial: Value,
  save: (value: Value) => Promise<unknown>,
  onError: (failure: unknown) => void,
) {
  const [{ shown, update, flush }] = useState(() => {
    // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- the same name, the same kind of value
    const earlier = running.get(name) as SavedValue<Value> | undefined;
    return earlier ?? createSavedValue(name, initial, save, onError);
  });
  return { value: useSyncExternalStore(shown.subscribe, shown.read), update, flush };
}

function createSavedValue<Value>(
  name: string,
  initial: Value,
  save: (value: Value) => Promise<unknown>,
  onError: (failure: unknown) => void,
): SavedValue<Value> {
  const shown = createStore(initial);
  const queue = createQueuedSave(initial, {
    save,
    onError,
    onChange: shown.set,
    onSavingChange(isSaving) {
      if (isSaving) running.set(name, saved);
      else running.delete(name);
    },
  });
  const saved = { shown, update: queue.update, flush: queue.flush };
  return saved;
}
