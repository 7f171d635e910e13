import type { MessageBlock } from "#contract/messages/blocks.ts";
import { displayIdentityResult } from "#shared/text/display-identity.ts";
import { identitySource } from "#shared/text/identity-source.ts";
import type { LoadedThread } from "#shared/thread/loaded-thread.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { identityLabels } from "../api/identity-labels.ts";
import { usableThread } from "../api/usable-outputs.ts";
import { isIntegrationsScopeCurrent } from "./cache-scope.ts";
import {
  dropSavedFile,
  readSavedFile,
  removeChatFiles,
  type SavedChatsScope,
  writeSavedFile,
} from "./chat-files.ts";

export const SAVED_CHAT_MESSAGES = 100;

/** Names a thread's file. */
export function savedChatTarget({ botId, groupId }: ThreadTarget): string {
  return groupId ? `group:${groupId}` : `bot:${botId}`;
}

/** Every change of session. */
export function clearSavedChats(): void {
  try {
    removeChatFiles();
  } catch {} // The next session looks elsewhere.
}

function withoutSecrets(block: MessageBlock): MessageBlock {
  if (block.kind !== "ask" || block.input !== "secret") return block;
  const { credential: _, answer: _answer, detail: _detail, ...asked } = block;
  return asked;
}

/** What is worth showing before the server has answered: the newest messages, and no runs. */
export function savedThreadSnapshot(snapshot: LoadedThread): LoadedThread {
  const { cursor: _, activeRuns: _runs, computer: _computer, ...kept } = snapshot;
  const messages = snapshot.messages.slice(-SAVED_CHAT_MESSAGES).map((message) => ({
    ...message,
    blocks: message.blocks.map(withoutSecrets),
  }));
  return { ...kept, messages, olderCursor: null, run: null };
}

export function writeSavedThread(
  scope: SavedChatsScope,
  name: string,
  snapshot: LoadedThread,
): void {
  if (!isIntegrationsScopeCurrent(scope) || savedChatTarget(snapshot) !== name) return;
  try {
    writeSavedFile(scope, name, { snapshot: identitySource(savedThreadSnapshot(snapshot)) });
  } catch {} // The next visit waits for the server.
}

/** A copy that can't be used is dropped, and the visit waits for the server. */
export function readSavedThread(scope: SavedChatsScope, name: string): LoadedThread | null {
  if (!isIntegrationsScopeCurrent(scope)) return null;
  try {
    const snapshot = usableThread(readSavedFile(scope, name)["snapshot"]);
    if (snapshot && isThreadOf(snapshot, name)) {
      return displayIdentityResult(
        ["threads", "get"],
        savedThreadSnapshot(snapshot),
        identityLabels(),
      );
    }
  } catch {} // as with any other copy that can't be used
  dropSavedFile(scope, name);
  return null;
}

function isThreadOf(thread: ThreadTarget, name: string): thread is LoadedThread {
  return savedChatTarget(thread) === name;
}
