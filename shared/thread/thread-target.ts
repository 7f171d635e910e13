/** The chat that something belongs to: one of the two is set. */
export interface ThreadTarget {
  botId?: string | undefined;
  groupId?: string | undefined;
}

/** The same, as the server takes it: with one of the two alone. */
export type ChatAddress = { botId: string } | { groupId: string };

export function chatAddress({ botId, groupId }: ThreadTarget): ChatAddress | undefined {
  if (groupId) return { groupId };
  return botId ? { botId } : undefined;
}
