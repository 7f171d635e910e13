import type { ThreadTarget } from "#shared/thread/thread-target.ts";

export interface ChatRoute extends ThreadTarget {
  readOnly: boolean;
}

export type ChatSettingsRoute =
  | { pathname: "/group-settings"; params: { groupId: string } }
  | { pathname: "/bot-settings"; params: { botId: string } };

/** Null where there is nothing to set: the chat of an archived bot can only be read. */
export function chatSettingsRoute({
  groupId,
  botId,
  readOnly,
}: ChatRoute): ChatSettingsRoute | null {
  if (readOnly) return null;
  if (groupId) return { pathname: "/group-settings", params: { groupId } };
  return botId ? { pathname: "/bot-settings", params: { botId } } : null;
}
