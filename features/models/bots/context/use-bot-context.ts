import { rpc } from "#client/api/rpc.ts";
import { isEmptyBotMemory } from "#contract/work/memory-index.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { hasSettled, useLoad } from "#ui/hooks/use-load.ts";

export type BotContext = ReturnType<typeof useBotContext>;

/** A bot's open work and what it remembers. Either list may fail without the other. */
export function useBotContext(botId: string) {
  const options = { key: botId, enabled: botId !== "", when: "once" } as const;
  const items = useLoad((signal) => rpc("scratchpad/list", { botId }, { signal }), options);
  const documents = useLoad(
    (signal) => rpc("memory/list", { botId, scope: "bot" }, { signal }),
    options,
  );
  const changing = useAction();

  async function add(title: string) {
    if (title === "") return;
    await changing.run(async () => {
      const item = await rpc("scratchpad/create", { botId, title });
      items.set((last = []) => [item, ...last]);
    });
  }

  const complete = (itemId: string) =>
    changing.run(async () => {
      await rpc("scratchpad/update", { itemId, status: "done" });
      items.set((last) => last?.filter(({ id }) => id !== itemId));
    });

  return {
    items: items.data ?? [],
    documents: documents.data?.filter((document) => !isEmptyBotMemory(document)) ?? [],
    /** Both lists have arrived or failed. */
    isSettled: [items, documents].every(hasSettled),
    isBusy: changing.isBusy,
    error: changing.error ?? items.error ?? documents.error,
    add,
    complete,
    retry() {
      items.retry();
      documents.retry();
    },
  };
}
