/*
 * Supplies the threads, messages and row actions that the row tests build on. The builders fill in
 * defaults and spread `change` last, so a test names only what matters to it and can override any
 * field.
 */
import type { LoadedMessage, LoadedThread } from "#shared/thread/loaded-thread.ts";
import type { ThreadRowActions } from "../types.ts";
import type { ThreadRowsInput } from "./use-row-thread.ts";

/** What the tests of the rows start from. */
export const noActions: ThreadRowActions = {
  helperToggle: () => {},
  reply: () => {},
  quote: () => {},
  select: () => {},
  speak: () => {},
  // The promises resolve at once, and a reaction counts as accepted.
  react: () => Promise.resolve(true),
  markUnread: () => {},
  answer: () => Promise.resolve(),
  openBot: () => {},
  openComputer: () => {},
  previewMarkdown: () => {},
  previewImage: () => {},
  jump: () => {},
  dismissChoice: () => {},
  togglePeerReplies: () => {},
  openPeerChat: () => {},
  layout: () => {},
};

/**
 * The thread itself and its transcript are left out, so each test has to bring its own.
 */
export const chatWithAda: Omit<ThreadRowsInput, "snap" | "transcript"> = {
  userId: "me",
  rowActions: noActions,
  botId: "ada",
  inGroup: false,
  readOnly: false,
  onCall: false,
  displayName: "Ada",
  mentionBots: [{ id: "ada", name: "Ada", color: "#9B5CF6" }],
  readSeq: null,
};

/** Each says its own id, unless it is told something else. */
export const fromAda = (id: string, change: Partial<LoadedMessage> = {}): LoadedMessage => ({
  id,
  role: "bot",
  botId: "ada",
  blocks: [{ kind: "text", text: id }],
  createdAt: "2026-03-02T10:00:00Z",
  ...change,
});

export const fromUser = (id: string, change: Partial<LoadedMessage> = {}): LoadedMessage =>
  fromAda(id, { role: "user", botId: undefined, ...change });

/**
 * No `cursor` is set. Unless a test passes one, `useRowThread` takes the server as not having told
 * of any runs.
 */
export const threadOf = (
  messages: LoadedMessage[],
  change: Partial<LoadedThread> = {},
): LoadedThread => ({ threadId: "t", messages, olderCursor: null, run: null, ...change });
