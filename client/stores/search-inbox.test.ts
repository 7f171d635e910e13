/*
 * Checks how the list of chats merges what the home screen loaded with chats added here, and when
 * it lets go of them. State lives in the store's module and outlasts a test, so each test loads
 * its own spaces before it looks at the list. `shown` reduces the list to one string of bot ids
 * for each space, in order.
 */
import { beforeEach, expect, test } from "vitest";
import type { SpaceBot } from "#contract/bots/spaces.ts";
import { saveSessionToken } from "../session/session.ts";
import {
  addToSearchInbox,
  getSearchInbox,
  removeFromSearchInbox,
  searchInboxSession,
  setSearchInbox,
  subscribeSearchInbox,
} from "./search-inbox.ts";

const bot = (id: string, spaceId = "home"): SpaceBot => ({
  id,
  spaceId,
  name: id,
  title: "",
  color: "#000000",
  notifyOnFinish: false,
  pinned: false,
  sectionId: null,
  unread: false,
  parentBotId: null,
  preview: "",
  status: "idle",
  runErrorId: null,
  updatedAt: "",
});

const home = (...bots: string[]) => {
  return { id: "home", isDefault: true, bots: bots.map((id) => bot(id)), groups: [] };
};
const work = { id: "work", isDefault: false, bots: [], groups: [] };
const shown = () => getSearchInbox().map(({ bots }) => bots.map(({ id }) => id).join(" "));
const add = (id: string, spaceId?: string) =>
  addToSearchInbox({ kind: "bot", bot: bot(id, spaceId) });

beforeEach(() => saveSessionToken("mine"));

test("a new bot stays until the home screen has it too", () => {
  // Nothing is loaded yet, so this one is ignored and never turns up below.
  add("early");
  setSearchInbox([work, home("a")]);
  expect(shown()).toEqual(["", "a"]);
  add("new");
  add("there", "work");
  // No space is called "gone", so the bot lands in the default one, after "new".
  add("lost", "gone");
  expect(shown()).toEqual(["there", "a new lost"]);
  // "lost" goes, as its space isn't among the loaded ones; "new" and "there" are still unknown to
  // the home screen and are put back.
  setSearchInbox([work, home("a", "b")]);
  expect(shown()).toEqual(["there", "a b new"]);
  setSearchInbox([work, home("new", "a")]);
  // "new" was loaded once and so is no longer kept as an addition; "there" goes with its space.
  setSearchInbox([home("a")]);
  expect(shown()).toEqual(["a"]);
});

test("another session finds nothing, and what was asked for in the last one is left out", async () => {
  setSearchInbox([home("a")]);
  const asked = searchInboxSession();
  await saveSessionToken("someone else's");
  // The very same empty list both times: `useSyncExternalStore` would see a fresh one as a change.
  expect(getSearchInbox()).toBe(getSearchInbox());
  expect(shown()).toEqual([]);
  setSearchInbox([home("b")]);
  addToSearchInbox({ kind: "bot", bot: bot("late") }, asked);
  expect(shown()).toEqual(["b"]);
});

test("views hear of a removal only when they showed the chat", () => {
  setSearchInbox([home("a", "b")]);
  let changes = 0;
  const end = subscribeSearchInbox(() => (changes += 1));
  removeFromSearchInbox("c");
  removeFromSearchInbox("a");
  end();
  removeFromSearchInbox("b");
  expect([changes, shown()]).toEqual([1, [""]]);
});
