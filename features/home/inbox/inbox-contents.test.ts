/*
 * Checks the whole list as the screen gets it: pinned tiles on top, then the spaces with the rest
 * of their chats. It also covers a server that knows no spaces, where one is made up from the
 * person's own data.
 */
import { expect, test } from "vitest";
import type { SpaceBot } from "#contract/bots/spaces.ts";
import { t } from "#i18n/t.ts";
import { inboxListItems, shownSpaces } from "./inbox-contents.ts";
import { inboxItemKey } from "./inbox-items.ts";
import { deleteSpaceTitle } from "./inbox-spaces.ts";

const bot = (id: string, pinned = false): SpaceBot => ({
  id,
  spaceId: "home",
  name: id,
  title: "",
  color: "",
  notifyOnFinish: true,
  pinned,
  sectionId: null,
  unread: false,
  parentBotId: null,
  preview: "",
  status: "completed",
  runErrorId: null,
  updatedAt: "",
});
const space = (id: string, bots: SpaceBot[]) => ({
  id,
  name: id,
  isDefault: id === "home",
  bots,
  groups: [],
  botSections: [],
});
const none = new Set<string>();

test("pinned chats stand first, those of the current space before all others", () => {
  const spaces = [
    space("home", [bot("a", true), bot("b")]),
    space("work", [bot("c"), bot("d", true)]),
  ];
  const items = inboxListItems(spaces, none, "work", t);
  // The selected space "work" goes first among the tiles alone; the headings keep the order in
  // which the spaces were given.
  expect(items.map(inboxItemKey)).toEqual(["pinned", "heading-home", "b", "heading-work", "c"]);
  const [pinned, , , work] = items;
  expect(pinned).toMatchObject({ chats: [{ bot: { id: "d" } }, { bot: { id: "a" } }] });
  const title = work?.type === "heading" && work.space && deleteSpaceTitle(work.space);
  // One of the two bots is pinned and gone from the space's rows, but `botCount` was taken before
  // that, so the title still says 2.
  expect(title).toBe("Delete work and its 2 bots?");
});

test("a server that lists no spaces has one, the person's own", () => {
  const me = { userId: "u", spaceId: "s", name: "Ada" };
  const own = { bots: [bot("a")], groups: [], botSections: [] };
  // Until it is known who the person is, no space can be made up.
  expect(shownSpaces({ me: null, spaces: [], ...own }, t)).toEqual([]);
  const spaces = shownSpaces({ me, spaces: [], ...own }, t);
  expect(spaces).toMatchObject([{ id: "s", name: "Personal", isDefault: true, ...own }]);
  // The made-up space is the default one and has a chat, so it gets no heading.
  expect(inboxListItems(spaces, none, "s", t).map(inboxItemKey)).toEqual(["a"]);
});
