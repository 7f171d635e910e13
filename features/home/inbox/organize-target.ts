/*
 * Finds the chat that an organize sheet is to act on, together with the sections that it can be
 * moved to. The caller's own records are searched first; for a chat that they lack, the server's
 * list for that space takes their place. The same lookup then runs on whichever space was found,
 * and null means that no sheet can be opened.
 */
import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import type { BotSection } from "#contract/bots/groups.ts";
import type { SpaceBot, SpaceGroup } from "#contract/bots/spaces.ts";
import type { Point } from "#platform/input/pressed-point.ts";
import type { ChatKind, InboxSpace } from "../types.ts";

/** The chat whose organize sheet is open, as it was found. */
export interface OrganizeTarget {
  kind: ChatKind;
  id: string;
  spaceId: string | undefined;
  chat: SpaceBot | SpaceGroup;
  sections: BotSection[];
  /** Where it was asked for. */
  anchor?: Point | undefined;
}

type SpaceChats = Pick<InboxSpace, "bots" | "groups" | "botSections">;

interface KnownChats {
  currentSpaceId: string | undefined;
  current: SpaceChats;
  spaces: readonly InboxSpace[];
}

export const chatIn = (space: SpaceChats | undefined, kind: ChatKind, id: string) =>
  (kind === "bot" ? space?.bots : space?.groups)?.find((chat) => chat.id === id);

/** Asks the server only for a chat that the inbox holds no record of. Can fail. */
export async function findOrganizeTarget(
  kind: ChatKind,
  { id, spaceId: ownSpaceId }: { id: string; spaceId?: string },
  { currentSpaceId, current, spaces }: KnownChats,
  isCurrent: () => boolean,
): Promise<OrganizeTarget | null> {
  // An empty id falls back to the current space too, not only a missing one.
  const spaceId = ownSpaceId || currentSpaceId;
  let space = spaceId === currentSpaceId ? current : spaces.find((each) => each.id === spaceId);
  if (spaceId && !chatIn(space, kind, id)) {
    const requestContext = await captureApiRequestContext(spaceId);
    const reply = await rpc("spaces/list", {}, { requestContext, skipSpaceAuthRecovery: true });
    // The reply may be about another space, whose chats and sections wouldn't belong to `spaceId`.
    if (reply.current.id !== spaceId) return null;
    space = reply.current;
  }
  const chat = chatIn(space, kind, id);
  // Asked last, since the caller may have moved on during the awaits above.
  if (!space || !chat || !isCurrent()) return null;
  return { kind, id, spaceId, chat, sections: space.botSections };
}
