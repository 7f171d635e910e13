/*
 * Searches the names, routines, files and messages of a space's chats for one query and returns a
 * single capped list of hits. Each finder takes a chat and the query, and placeOf adds the bot or
 * group the hit belongs to. Messages are treated apart: they are gathered from all chats at once,
 * so that the newest win regardless of the chat.
 */
import type { SearchHit } from "#contract/account/search.ts";
import type { ThreadMessage } from "#contract/messages/message.ts";
import {
  extractLinksFromText,
  matchesSearchQuery,
  snippetAroundMatch,
} from "#shared/roster/search.ts";
import type { ArtifactRow } from "../artifacts.ts";
import type { BotRow, GroupRow } from "../chats.ts";
import type { Procedures, Service } from "../context.ts";
import { routineTables } from "../routines.ts";
import { textOf } from "../threads.ts";

/**
 * Applies twice, to the matching messages and to the whole answer.
 */
const MAX_HITS = 25;

type Chat = BotRow | GroupRow;

/**
 * Only groups have botIds, and the same test tells the two kinds apart wherever this code meets a
 * chat.
 */
const placeOf = (chat: Chat) =>
  "botIds" in chat
    ? { groupId: chat.id, groupName: chat.name }
    : { botId: chat.id, botName: chat.name };

/** Searches the chats of a space that aren't archived, with all that is in them. */
export function search({ store, chats, threads }: Service) {
  const artifacts = store.table<ArtifactRow>("artifacts");
  const { routines } = routineTables(store);

  // The chat's id is compared with botId, so a routine turns up under its bot and not under the
  // groups the bot sits in.
  const routineHits = (chat: Chat, q: string) =>
    routines
      .list()
      .filter(({ botId, name, prompt }) => botId === chat.id && matchesSearchQuery(q, name, prompt))
      .map(({ id: routineId, name: title, prompt }): SearchHit => {
        const snippet = snippetAroundMatch(prompt, q);
        return { kind: "routine", ...placeOf(chat), title, snippet, routineId };
      });

  // Versions are reduced before the query is applied, so a name that only an older version had
  // finds nothing.
  const fileHits = (chat: Chat, q: string) =>
    newestVersions(artifacts.list().filter(({ threadId }) => threadId === chat.threadId))
      .filter(({ name, description }) => matchesSearchQuery(q, name, description))
      .map(({ id: artifactId, name: title, description }): SearchHit => {
        // Points to the first message that shows the file. It stays undefined when no block refers
        // to this version.
        const messageId = threads
          .messagesOf(chat.threadId)
          .find(({ blocks }) =>
            blocks.some((block) => "artifactId" in block && block.artifactId === artifactId),
          )?.id;
        const snippet = snippetAroundMatch(description ?? "", q);
        return { kind: "file", ...placeOf(chat), title, snippet, artifactId, messageId };
      });

  /** The newest first, from whichever chat. */
  const messageHits = (all: Chat[], q: string) =>
    all
      .flatMap((chat) => threads.messagesOf(chat.threadId).map((message) => ({ chat, message })))
      .filter(({ message }) => matchesSearchQuery(q, textOf(message.blocks)))
      .toSorted((one, other) => other.message.createdAt.localeCompare(one.message.createdAt))
      .slice(0, MAX_HITS)
      .flatMap(({ chat, message }) => hitsOfMessage(chat, message, q));

  return {
    search: {
      query({ input: { q }, context }) {
        const { bots, groups } = chats.inSpace(context.space.id);
        const all = [...bots, ...groups];
        // Messages come last: there are so many that they would crowd out all else.
        const hits = [conversationHits, routineHits, fileHits]
          .flatMap((find) => all.flatMap((chat) => find(chat, q)))
          .concat(messageHits(all, q));
        // Cuts the end of the list: after ten hits from names, routines and files, fifteen places
        // remain for messages. The cut is also needed because a message with several matching
        // links gives several hits.
        return { hits: hits.slice(0, MAX_HITS) };
      },
    },
  } satisfies Procedures;
}

function newestVersions(files: ArtifactRow[]): ArtifactRow[] {
  // A Map keeps the last value set for a key, so sorting by ascending version leaves the newest.
  // Versions 1 and 2 of one family end as version 2, and a file without a family stands for
  // itself.
  const oldestFirst = files.toSorted((one, other) => one.version - other.version);
  return [...new Map(oldestFirst.map((file) => [file.familyId ?? file.id, file])).values()];
}

function conversationHits(chat: Chat, q: string): SearchHit[] {
  // Only a bot contributes a title and a description; a group is found by its name alone. If one
  // of the two is missing, trim removes the space that join leaves.
  const about = "botIds" in chat ? "" : [chat.title, chat.description].join(" ").trim();
  if (!matchesSearchQuery(q, chat.name, about)) return [];
  const snippet = snippetAroundMatch(about, q);
  return [{ kind: "conversation", ...placeOf(chat), title: chat.name, snippet }];
}

/** The links of the message that match, else the message itself. */
function hitsOfMessage(chat: Chat, { id, seq, blocks }: ThreadMessage, q: string): SearchHit[] {
  const text = textOf(blocks);
  const hit = { ...placeOf(chat), snippet: snippetAroundMatch(text, q), messageId: id, seq };
  // A message with two matching links becomes two hits with the same messageId, and then gives no
  // hit of its own.
  const links = extractLinksFromText(text).filter((url) => matchesSearchQuery(q, url));
  if (links.length === 0) return [{ kind: "message", ...hit, title: chat.name }];
  return links.map((url) => ({ kind: "link", ...hit, title: url, url }));
}
