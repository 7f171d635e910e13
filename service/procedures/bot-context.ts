/*
 * Answers queries and edits about a bot's work items and documents, and gathers one bot's rows
 * into an export. Items and documents carry only a botId, so access is decided by looking the bot
 * up and comparing its space with the caller's. Calls that name a bot go through botFor first,
 * while calls that name an item go through findItem.
 */
import type { ArtifactRow } from "../artifacts.ts";
import { contextTables, newItem } from "../bot-context.ts";
import { botFor, type Context, notFound, ok, type Procedures, type Service } from "../context.ts";
import { routineTables } from "../routines.ts";

/** A bot's open work and memory, and the export of all that belongs to it. */
export function botContext(service: Service) {
  const { store, chats, threads } = service;
  const { items, documents } = contextTables(store);
  // Fails for a row whose bot can't be found, so such an item can't be changed or removed here.
  const isOwn = ({ space }: Context, botId: string | null) =>
    chats.bots.get(botId ?? "")?.spaceId === space.id;

  function findItem(context: Context, id: string) {
    const item = items.get(id);
    // A foreign item gets the same answer as a missing one, so the caller doesn't learn that it
    // exists.
    return item && isOwn(context, item.botId) ? item : notFound("This item");
  }

  return {
    scratchpad: {
      /** Newest first. */
      list({ input: { botId, status, includeDone = false }, context }) {
        botFor(service, context, botId);
        // A given status wins over includeDone: status "done" lists finished items even while
        // includeDone is false.
        return items
          .list()
          .filter((item) => item.botId === botId)
          .filter((item) =>
            status ? item.status === status : includeDone || item.status !== "done",
          )
          .toReversed();
      },
      create({ input, context }) {
        botFor(service, context, input.botId);
        return items.save(newItem(input));
      },
      // itemId is split off so that it isn't stored as a field, and updatedAt comes last so that
      // the changes can't set it.
      update: ({ input: { itemId, ...changes }, context }) =>
        items.save({
          ...findItem(context, itemId),
          ...changes,
          updatedAt: new Date().toISOString(),
        }),
      remove({ input, context }) {
        items.remove(findItem(context, input.itemId).id);
        return ok;
      },
    },
    memory: {
      // A botId from another space gives an empty list here and no error, as the ownership filter
      // has already dropped its documents.
      list: ({ input: { botId, scope }, context }) =>
        documents
          .list()
          .filter((document) => isOwn(context, document.botId))
          .filter((document) => !botId || document.botId === botId)
          .filter((document) => !scope || document.scope === scope),
    },
    export: {
      /** The contract drops each field that a manifest doesn't have. */
      bot({ input, context }) {
        const bot = botFor(service, context, input.botId);
        const isOfBot = ({ botId }: { botId: string | null }) => botId === bot.id;
        const files = store.table<ArtifactRow>("artifacts").list().filter(isOfBot);
        return {
          version: 1,
          exportedAt: new Date().toISOString(),
          bot,
          memory: documents.list().filter(isOfBot),
          routines: routineTables(store).routines.list().filter(isOfBot),
          files: files.map(({ name, contentBase64 }) => ({
            path: name,
            content: contentBase64,
            encoding: "base64",
          })),
          history: threads.messagesOf(bot.threadId),
        };
      },
    },
  } satisfies Procedures;
}
