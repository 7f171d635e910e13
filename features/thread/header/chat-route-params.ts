/** Of the routes "/thread" and "/group-thread". */
export interface ChatRouteParams {
  botId?: string | undefined;
  groupId?: string | undefined;
  /** Shown until the chat's own name is known. */
  name?: string | undefined;
  /** The message at which the chat opens. */
  messageId?: string | undefined;
  /** Known from a notification. */
  threadId?: string | undefined;
  /** "1" for the chat of an archived bot. */
  readOnly?: string | undefined;
}

const names = ["botId", "groupId", "name", "messageId", "threadId", "readOnly"] as const;

/** A link may give anything, also the same parameter twice. */
export function chatRouteParams(params: object | undefined): ChatRouteParams {
  const given = new Map<string, unknown>(Object.entries(params ?? {}));
  return Object.fromEntries(
    names.flatMap((name) => {
      const value = given.get(name);
      return typeof value === "string" && value ? [[name, value]] : [];
    }),
  );
}
