import { useSyncExternalStore } from "react";
import type { Space, SpaceBot, SpaceGroup } from "#contract/bots/spaces.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { isSessionCurrent } from "../session/note-session.ts";
import { currentApiBase } from "../session/server.ts";
import { currentSessionGeneration, subscribeSessionGeneration } from "../session/session.ts";

export interface SearchInboxSpace extends Pick<Space, "id" | "isDefault"> {
  bots: SpaceBot[];
  groups: SpaceGroup[];
}

/** A chat that was made or opened here and that the home screen hasn't loaded yet. */
export type SearchInboxAddition =
  | { kind: "bot"; bot: SpaceBot }
  | { kind: "group"; group: SpaceGroup };

export interface SearchInboxSession {
  generation: number;
  apiBase: string;
}

/** Always the same list, so that views see no change where there is none. */
const nothing: SearchInboxSpace[] = [];

let session: SearchInboxSession = { generation: -1, apiBase: "" };
let spaces = nothing;
let additions: SearchInboxAddition[] = [];
const { subscribe, notify } = createListeners();

/** Note it before making a chat, for `addToSearchInbox`. */
export const searchInboxSession = (): SearchInboxSession => ({
  generation: currentSessionGeneration(),
  apiBase: currentApiBase(),
});

const isCurrent = ({ generation, apiBase }: SearchInboxSession) =>
  isSessionCurrent({ sessionGeneration: generation, apiBase });

/** The spaces with their chats as the home screen last loaded them. */
export const getSearchInbox = (): SearchInboxSpace[] => (isCurrent(session) ? spaces : nothing);

export function subscribeSearchInbox(listener: () => void): () => void {
  const ends = [subscribe(listener), subscribeSessionGeneration(listener)];
  return () => ends.forEach((end) => end());
}

const chatOf = (addition: SearchInboxAddition): SpaceBot | SpaceGroup =>
  addition.kind === "bot" ? addition.bot : addition.group;

/** What the home screen loaded. A chat that it doesn't know yet stays. */
export function setSearchInbox(loaded: SearchInboxSpace[]): void {
  const isSameSession = isCurrent(session);
  session = searchInboxSession();
  const known = new Set(loaded.flatMap(({ bots, groups }) => [...bots, ...groups].map(idOf)));
  const spaceIds = new Set(loaded.map(idOf));
  additions = additions.filter((addition) => {
    const { id, spaceId } = chatOf(addition);
    const hasPlace = loaded.length > 0 && (!spaceId || spaceIds.has(spaceId));
    return isSameSession && hasPlace && !known.has(id);
  });
  spaces = additions.reduce(withAddition, loaded);
  notify();
}

const idOf = ({ id }: { id: string }) => id;

/** At the end of its space, else of the default one. */
function withAddition(
  before: SearchInboxSpace[],
  addition: SearchInboxAddition,
): SearchInboxSpace[] {
  const { spaceId } = chatOf(addition);
  const target =
    before.find(({ id }) => id === spaceId) ??
    before.find(({ isDefault }) => isDefault) ??
    before[0];
  return before.map((space) => {
    if (space !== target) return space;
    return addition.kind === "bot"
      ? { ...space, bots: [...without(space.bots, addition.bot.id), addition.bot] }
      : { ...space, groups: [...without(space.groups, addition.group.id), addition.group] };
  });
}

const without = <Chat extends { id: string }>(chats: Chat[], id: string) =>
  chats.filter((chat) => chat.id !== id);

/** Does nothing when the session has changed since the chat was asked for. */
export function addToSearchInbox(addition: SearchInboxAddition, asked?: SearchInboxSession): void {
  const current = getSearchInbox();
  if ((asked && !isCurrent(asked)) || current.length === 0) return;
  const { id } = chatOf(addition);
  additions = [...additions.filter((other) => chatOf(other).id !== id), addition];
  spaces = withAddition(current, addition);
  notify();
}

export function removeFromSearchInbox(id: string): void {
  if (!id) return;
  additions = additions.filter((addition) => chatOf(addition).id !== id);
  const current = getSearchInbox();
  if (!current.some(({ bots, groups }) => [...bots, ...groups].some((chat) => chat.id === id))) {
    return;
  }
  spaces = current.map((space) => ({
    ...space,
    bots: without(space.bots, id),
    groups: without(space.groups, id),
  }));
  notify();
}

export const useSearchInbox = () =>
  useSyncExternalStore(subscribeSearchInbox, getSearchInbox, getSearchInbox);

export function useInboxBot(id: string): SpaceBot | undefined {
  return useSearchInbox()
    .flatMap(({ bots }) => bots)
    .find((bot) => bot.id === id);
}

export function useInboxGroup(id: string): SpaceGroup | undefined {
  return useSearchInbox()
    .flatMap(({ groups }) => groups)
    .find((group) => group.id === id);
}
