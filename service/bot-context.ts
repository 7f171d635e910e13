/*
 * Gives access to the tables for open work and memory, and fills them with examples for a bot.
 * addExampleContext builds its items with newItem and writes its memory documents directly, all
 * under the bot's id.
 */
import { randomUUID } from "node:crypto";
import { initialBotMemory } from "#contract/work/memory-index.ts";
import { MEMORY_INDEX_PATH, type MemoryDocument } from "#contract/work/memory.ts";
import type { CreateScratchpadItemInput, ScratchpadItem } from "#contract/work/scratchpad.ts";
import type { BotRow } from "./chats.ts";
import type { Store } from "./store.ts";

/** What bots keep beside their conversations: their open work and their memory. */
export const contextTables = (store: Store) => ({
  items: store.table<ScratchpadItem>("scratchpad"),
  documents: store.table<MemoryDocument>("memory"),
});

export function newItem(input: CreateScratchpadItemInput): ScratchpadItem {
  // Read once, so that a new item has exactly the same time for its creation and its last update.
  const now = new Date().toISOString();
  // The input is spread first, so it can't override the id or the times.
  return { ...input, id: randomUUID(), createdAt: now, updatedAt: now };
}

/**
 * Pairs of title and notes. `as const` makes them tuples, which the loop below can take apart with
 * exact types.
 */
const exampleItems = [
  ["Return the library books", ""],
  ["Find a source for the 2019 figures", ""],
  ["Ask about the museum's archive", "It opens on Thursdays only."],
  ["Sort the reading list", ""],
  ["Summarise the report on heat pumps", "Chapters 1 to 3 are read."],
  ["Compare night trains to Vienna", "Waiting for the summer timetable."],
] as const;

/** Six open items, and three memory files of which the index is still empty. */
export function addExampleContext(store: Store, { id: botId, name }: BotRow) {
  const { items, documents } = contextTables(store);
  for (const [title, notes] of exampleItems) {
    // Each call gives new random ids, so running this twice for a bot would add a second set
    // beside the first.
    items.save(newItem({ botId, title, notes, status: "open" }));
  }
  // The keys become the paths of the documents. The index has its path from the contract, because
  // other code has to find it there.
  const files = {
    [MEMORY_INDEX_PATH]: initialBotMemory(name),
    "preferences.md": "Likes short answers with their sources.\nMetric units, please.",
    "projects/heat-pump.md": "The house is from 1962. Two offers have come, a third is due.",
  };
  const updatedAt = new Date().toISOString();
  for (const [path, content] of Object.entries(files)) {
    documents.save({
      id: randomUUID(),
      scope: "bot",
      botId,
      path,
      content,
      revision: 1,
      updatedAt,
    });
  }
}
