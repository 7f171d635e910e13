/*
 * Loads a bot's open work and memory side by side and offers adding and completing on top. Both
 * actions wait for the server and then edit the loaded list in place, so no reload is needed.
 */
import { rpc } from "#client/api/rpc.ts";
import { isEmptyBotMemory } from "#contract/work/memory-index.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { hasSettled, useLoad } from "#ui/hooks/use-load.ts";
import { useSavedForm } from "#ui/saving/use-saved-form.ts";

export type BotContext = ReturnType<typeof useBotContext>;

/** A bot's open work and what it remembers. Either list may fail without the other. */
export function useBotContext(botId: string) {
  // An empty id loads nothing.
  const options = { key: botId, enabled: botId !== "" };
  const items = useLoad((signal) => rpc("scratchpad/list", { botId }, { signal }), options);
  const documents = useLoad(
    (signal) => rpc("memory/list", { botId, scope: "bot" }, { signal }),
    options,
  );
  const completing = useAction();
  const adding = useSavedForm(`open work of ${botId}`, { title: "" }, { makesNew: true });

  // The title goes into the form before the request and is cleared only after it succeeds, so a
  // failed one is still there to offer again. An empty title just clears the form.
  async function add(title: string) {
    adding.change({ title });
    if (title === "") return;
    await adding.save(async () => {
      const item = await rpc("scratchpad/create", { botId, title });
      items.set((last = []) => [item, ...last]);
      adding.change({ title: "" });
    });
  }

  const complete = (itemId: string) =>
    completing.run(async () => {
      await rpc("scratchpad/update", { itemId, status: "done" });
      // Runs after the update, so a failed one leaves the item listed.
      items.set((last) => last?.filter(({ id }) => id !== itemId));
    });

  return {
    items: items.data ?? [],
    documents: documents.data?.filter((document) => !isEmptyBotMemory(document)) ?? [],
    /** Both lists have arrived or failed. */
    isSettled: [items, documents].every(hasSettled),
    isCompleting: completing.isBusy,
    isAdding: adding.isBusy,
    /** For another try. */
    refusedTitle: adding.isBusy ? "" : adding.fields.title,
    forgetRefused: () => adding.change({ title: "" }),
    error: adding.error ?? completing.error ?? items.error ?? documents.error,
    add,
    complete,
    // Loads both lists again, but repeats no failed add or completion.
    retry() {
      items.retry();
      documents.retry();
    },
  };
}
