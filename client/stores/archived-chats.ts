import type { Bot } from "#contract/bots/bot.ts";
import type { Group } from "#contract/bots/groups.ts";
import { createListeners } from "#shared/state/listeners.ts";
import {
  type ApiRequestContext,
  captureApiRequestContext,
  SPACE_HEADER,
} from "../api/request-context.ts";
import { rpc } from "../api/rpc.ts";

/** A list that could not be loaded is null; `error` says why. */
export interface ArchivedChats {
  bots: Bot[] | null;
  groups: Group[] | null;
  error?: unknown;
}

export interface ArchivedChatCounts {
  bots: number;
  groups: number;
}

const changes = createListeners();
/** For whoever shows archived chats or their number. */
export const onArchivedChatsChanged = changes.subscribe;
export const notifyArchivedChatsChanged = changes.notify;

/** Of the selected space, or of that in the context. Never fails. */
export async function loadArchivedChats(
  signal?: AbortSignal,
  requestContext?: ApiRequestContext,
): Promise<ArchivedChats> {
  const options = {
    ...(signal && { signal }),
    // A refusal for one of many spaces says nothing about the selected one.
    ...(requestContext && { requestContext, skipSpaceAuthRecovery: true }),
  };
  const [bots, groups] = await Promise.allSettled([
    rpc("bots/listArchived", {}, options),
    rpc("groups/listArchived", {}, options),
  ]);
  const failed = [bots, groups].find((result) => result.status === "rejected");
  return {
    bots: bots.status === "fulfilled" ? bots.value : null,
    groups: groups.status === "fulfilled" ? groups.value : null,
    ...(failed && { error: failed.reason }),
  };
}

/**
 * Of every space, in their order. One that fails leaves the whole list out. Never fails. Who knows
 * the spaces spares the server the question.
 */
export async function loadAllArchivedChats(
  signal?: AbortSignal,
  known?: readonly { id: string }[],
): Promise<ArchivedChats> {
  try {
    const requestContext = await captureApiRequestContext();
    const options = { ...(signal && { signal }), requestContext };
    const spaces = known ?? (await rpc("spaces/list", {}, options)).spaces;
    const loaded = await Promise.all(
      spaces.map(async ({ id: spaceId }) => {
        const headers = { ...requestContext.headers, [SPACE_HEADER]: spaceId };
        const chats = await loadArchivedChats(signal, { ...requestContext, headers });
        const inSpace = <Chat extends Bot | Group>(chat: Chat): Chat => ({ ...chat, spaceId });
        return {
          ...chats,
          bots: chats.bots?.map(inSpace) ?? null,
          groups: chats.groups?.map(inSpace) ?? null,
        };
      }),
    );
    const failed = loaded.find((chats) => "error" in chats);
    return {
      bots: joinUnlessMissing(loaded.map(({ bots }) => bots)),
      groups: joinUnlessMissing(loaded.map(({ groups }) => groups)),
      ...(failed && { error: failed.error }),
    };
  } catch (error) {
    return { bots: null, groups: null, error };
  }
}

function joinUnlessMissing<Chat>(lists: (Chat[] | null)[]): Chat[] | null {
  const found = lists.filter((list) => list !== null);
  return found.length === lists.length ? found.flat() : null;
}

/** What could not be counted keeps its number. */
export function archivedChatCounts(
  previous: ArchivedChatCounts,
  { bots, groups }: ArchivedChats,
): ArchivedChatCounts {
  return {
    bots: bots?.length ?? previous.bots,
    groups: groups?.length ?? previous.groups,
  };
}
