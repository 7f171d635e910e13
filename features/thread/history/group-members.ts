import type { GroupMember } from "#contract/bots/member.ts";
import type { LoadedThread } from "#shared/thread/loaded-thread.ts";

interface KnownGroup {
  id: string;
  members: GroupMember[];
}

/** The thread itself knows them best; until it is loaded, the list of groups does. */
export function threadGroupMembers(
  groupId: string | undefined,
  thread: Pick<LoadedThread, "members"> | null | undefined,
  groups: readonly KnownGroup[],
): GroupMember[] | undefined {
  if (!groupId) return undefined;
  return thread?.members ?? groups.find(({ id }) => id === groupId)?.members;
}
