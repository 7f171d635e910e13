/*
 * Checks what the device keeps of threads and inboxes, for whom, and what goes first when room
 * runs out. The tests take the scope of the signed-in person, write through the saving functions
 * and read back, in places after a change of token, space or file. A scope is a note of one
 * moment: once the token or the space has changed, it reads nothing. Saved files would outlive a
 * test, so they are cleared before each.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type FilePath, files } from "#platform/device/files.ts";
import type { LoadedMessage, LoadedThread } from "#shared/thread/loaded-thread.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { rpc } from "../api/rpc.ts";
import { currentSessionGeneration, saveSessionToken } from "../session/session.ts";
import { selectSpace } from "../session/space.ts";
import { SAVED_CHAT_MAX_BYTES, type SavedChatsScope } from "./chat-files.ts";
import { liveSavedChatsScope, savedChatsScope } from "./saved-chats-scope.ts";
import {
  clearSavedChats,
  readSavedThread,
  savedChatTarget,
  writeSavedThread,
} from "./saved-chats.ts";
import { loadSavedInbox, readSavedInbox, saveInbox, writeSavedInbox } from "./saved-inbox.ts";

serviceForEachTest({ upTo: "session" });

beforeEach(() => clearSavedChats());
afterEach(() => void vi.useRealTimers());

const root: FilePath = "cache/saved-chats-v2";
const savedFiles = () => files.list(root).map(({ path }) => path.split("/").at(-1));

async function scopeOfNow(): Promise<SavedChatsScope> {
  const scope = await liveSavedChatsScope();
  if (!scope) throw new Error("nobody is signed in");
  return scope;
}

const message = (id: string, text = "hello"): LoadedMessage => ({
  id,
  role: "bot",
  blocks: [{ kind: "text", text }],
});

const thread = (botId: string, messages: LoadedMessage[] = [message("1")]): LoadedThread => ({
  threadId: "t",
  botId,
  cursor: 7,
  messages,
  olderCursor: 3,
  run: { id: "r", status: "running" },
  activeRuns: [],
});

test("the inbox stands there at the next start, and for nobody else", async () => {
  const [navigation, me] = await Promise.all([rpc("spaces/list"), rpc("me")]);
  const { apiBase, userId, spaceId, selectionId } = await scopeOfNow();
  const sessionGeneration = currentSessionGeneration();
  const scope = { apiBase, userId, spaceId, selectionId, sessionGeneration };
  saveInbox(scope, navigation, me);
  // `saveInbox` is not awaited and gets a scope without a namespace, so the file may come only
  // later.
  const saved = await vi.waitUntil(loadSavedInbox);
  expect(saved.me).toEqual({ userId, spaceId, name: "Ada" });
  expect(saved.bots.map(({ id }) => id)).toEqual(navigation.current.bots.map(({ id }) => id));
  expect(saved.bots[0]).toMatchObject({ position: 0, avatarSet: expect.any(String) });
  expect(saved.bots[0]).not.toHaveProperty("instructions");

  // The person doesn't match the scope, so nothing is written and Ada's file stays.
  writeSavedInbox(await scopeOfNow(), navigation, { ...me, userId: "other", name: "Eve" });
  expect((await loadSavedInbox())?.me.name).toBe("Ada");
  const old = await scopeOfNow();
  await saveSessionToken("someone else's");
  expect([readSavedInbox(old), await savedChatsScope()]).toEqual([null, null]);
});

test("a saved thread holds its newest messages, and none of its secrets", async () => {
  const scope = await scopeOfNow();
  const ask = { kind: "ask", text: "Password?", input: "secret", answer: "hunter2" } as const;
  const messages = Array.from({ length: 120 }, (_, index) => message(String(index)));
  messages.push({ id: "ask", role: "bot", blocks: [ask] });
  const opened = thread("b/1", messages);
  const name = savedChatTarget(opened);
  writeSavedThread(scope, name, opened);

  const saved = readSavedThread(scope, name);
  expect(saved).toMatchObject({ threadId: "t", olderCursor: null, run: null });
  // Of the 121 messages handed over the oldest 21 are left out, which leaves "21" to "119" and
  // "ask".
  expect(saved?.messages.map(({ id }) => id)).toEqual(messages.slice(-100).map(({ id }) => id));
  // `toEqual` takes an undefined property for an absent one, so this asks that the answer is gone.
  expect(saved?.messages.at(-1)?.blocks).toEqual([{ ...ask, answer: undefined }]);
  expect(saved).not.toHaveProperty("cursor");

  expect(savedFiles()).toEqual(["bot%3Ab%2F1.json"]);
  expect(readSavedThread(scope, "group:b/1")).toBeNull();
  await selectSpace("other");
  expect(readSavedThread(scope, name)).toBeNull();
});

test("a file that is cut, another's or too large is as good as none", async () => {
  const scope = await scopeOfNow();
  writeSavedThread(scope, "bot:a", thread("a"));
  const [path] = files.list(root).map((file) => file.path);
  const text = files.readText(path!);
  // In turn: JSON that breaks off, a key that names someone else, and valid JSON that is no
  // record. Reading each of them also removes the file.
  for (const other of [text.slice(0, -20), text.replace(scope.userId, "eve"), "null"]) {
    files.writeText(path!, other);
    expect(readSavedThread(scope, "bot:a")).toBeNull();
    expect(savedFiles()).toEqual([]);
  }
  files.writeText(path!, text);
  // The text alone reaches the limit, so the whole file would exceed it; the write is skipped and
  // the older file stays.
  writeSavedThread(scope, "bot:a", thread("a", [message("1", "x".repeat(SAVED_CHAT_MAX_BYTES))]));
  expect(readSavedThread(scope, "bot:a")?.messages).toEqual([message("1")]);
});

test("what was written longest ago makes room, threads before any inbox", async () => {
  const scope = await scopeOfNow();
  const [navigation, me] = await Promise.all([rpc("spaces/list"), rpc("me")]);
  // Only the date is faked, so promises and timers run on. The second between writes gives the
  // files a clear order of age.
  vi.useFakeTimers({ toFake: ["Date"] });
  writeSavedInbox(scope, navigation, me);
  for (let index = 0; index < 42; index += 1) {
    vi.setSystemTime(Date.now() + 1000);
    writeSavedThread(scope, `bot:${index}`, thread(String(index)));
  }
  // 42 threads meet a limit of 40, so "bot:0" and "bot:1" are gone; the inbox is the 41st file.
  expect(savedFiles()).toHaveLength(41);
  expect(readSavedThread(scope, "bot:1")).toBeNull();
  expect(readSavedThread(scope, "bot:2")).not.toBeNull();

  const large = [message("1", "x".repeat(1_000_000))];
  for (let index = 0; index < 22; index += 1) {
    vi.setSystemTime(Date.now() + 1000);
    writeSavedThread(scope, `bot:large${index}`, thread(`large${index}`, large));
  }
  // Twenty files of just over 1,000,000 bytes fit into 20,971,520, and a 21st doesn't. The inbox
  // makes it 21 files: it is the oldest of all, but only threads are removed for size.
  expect(savedFiles()).toHaveLength(21);
  expect(readSavedInbox(scope)).not.toBeNull();
});
