import { useState } from "react";
import type { ThreadListItem } from "#features/voice/voice-chats.ts";
import { isLiveReply } from "#shared/thread/live-messages.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";

type KeyOf = (item: ThreadListItem) => string;

/**
 * What the list knows its rows by. A finished message takes over the row of the reply that grew in
 * its place: a new row would be drawn from its first word on, and would move what is being read.
 */
export function useRowKeys(items: readonly ThreadListItem[]): KeyOf {
  const [{ keyOf, follow }] = useState(createRowKeys);
  follow(items);
  return keyOf;
}

export function createRowKeys() {
  /** Of messages that go by another name than their own. */
  const keys = new Map<string, string>();
  let known: readonly ThreadListItem[] = [];
  let growing: LoadedMessage[] = [];

  const keyOf: KeyOf = (item) =>
    item.kind === "voiceChat" ? item.key : (keys.get(item.message.id) ?? item.message.id);

  function handOver({ id, runId }: LoadedMessage, items: readonly ThreadListItem[]) {
    const finished = items.find((item) => item.kind === "message" && item.message.runId === runId);
    if (finished?.kind !== "message" || holds(known, finished.message.id)) return;
    keys.set(finished.message.id, keys.get(id) ?? id);
    keys.set(id, `${id}#${keys.size}`); // the run may write another reply
  }

  /** Newest first. */
  function follow(items: readonly ThreadListItem[]) {
    if (items === known) return;
    for (const reply of growing) {
      if (reply.runId !== undefined && !holds(items, reply.id)) handOver(reply, items);
    }
    known = items;
    growing = items.flatMap((item) =>
      item.kind === "message" && isLiveReply(item.message) ? [item.message] : [],
    );
  }

  return { keyOf, follow };
}

const holds = (items: readonly ThreadListItem[], id: string) =>
  items.some((item) => item.kind === "message" && item.message.id === id);
