/*
 * Runs the chat actions of the inbox against a test service: read marks, archiving, pinned
 * reorders and the lookup of a chat to organize. Each test opens its own store through openInbox.
 * Where the immediate effect matters, a test starts the action without awaiting it, checks what is
 * shown, then awaits it and checks what the server's answer left behind. Faults make the service
 * refuse or hold one procedure, and the alert mock collects the messages that a user would see.
 */
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectedSpaceId, selectSpace } from "#client/session/space.ts";
import { t } from "#i18n/t.ts";
import { alerts } from "#tests/alerts.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { shownSpaces, withPendingChanges } from "../inbox/inbox-contents.ts";
import { pinnedInboxChats } from "../inbox/inbox-items.ts";
import { createInboxStore } from "../inbox/inbox-store.ts";
import { loadInbox } from "../inbox/load-inbox.ts";
import { findOrganizeTarget } from "../inbox/organize-target.ts";
import { updateChat } from "./chat-changes.ts";
import { pinnedReorderable, reorderPinned } from "./reorder-pinned.ts";
import { runRowAction } from "./run-row-action.ts";

vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const service = serviceForEachTest({ upTo: "space" });

async function openInbox() {
  const store = createInboxStore();
  await loadInbox(store);
  // Computed anew on each call, with pending changes laid over the store, so an expectation sees
  // the rows as they are at that moment and not a snapshot from the opening.
  const shown = () => withPendingChanges(shownSpaces(store.read(), t), store.read());
  const bots = () => shown().flatMap((space) => space.bots);
  const tiles = () => pinnedInboxChats(shown()[0]!);
  return {
    store,
    tiles,
    bot: (name: string) => bots().find((bot) => bot.name === name),
    order: () => tiles().map((tile) => (tile.kind === "bot" ? tile.bot : tile.group).name),
  };
}

test("a read mark in another space shows at once, and ends as it was last asked for", async () => {
  const { store, bot } = await openInbox();
  const iris = bot("Iris")!;
  // map starts all three actions without a pause between them, so each expectation holds only if
  // the mark reaches the store before its first await. The unread flag goes false, true, false.
  const marks = (["read", "unread", "read"] as const).map((action) => {
    const done = runRowAction(store, "bot", iris, action);
    expect(bot("Iris")?.unread).toBe(action === "unread");
    return done;
  });
  await Promise.all(marks);
  // An override left behind would go on covering what later loads bring, so none may remain once
  // the last mark is done.
  expect(store.read().unreadOverrides.size).toBe(0);
  expect([bot("Iris")?.unread, selectedSpaceId(), alerts]).toEqual([false, service.spaceId, []]);
});

test.each([
  ["unread", "threads/markUnread", "Could not update chat"],
  ["archive", "bots/archive", "Could not archive bot"],
] as const)(
  "%s shows at once and goes back when it is refused",
  async (action, procedure, title) => {
    const { store, bot } = await openInbox();
    const ada = bot("Ada")!;
    await service.fault({ procedure, status: 403 });
    const done = runRowAction(store, "bot", ada, action);
    // Nothing has been awaited since the action began, so this difference can't come from a
    // refused answer. It is the local change alone.
    expect(bot("Ada")).not.toEqual(ada);
    await done;
    expect(bot("Ada")).toEqual(ada);
    expect(alerts).toMatchObject([{ title }]);
  },
);

test("queued reorders go to the space in which they were made", async () => {
  const { store, bot, tiles, order } = await openInbox();
  await rpc("bots/create", { name: "New" });
  await updateChat(store, "bot", bot("Nora")!, { pinned: true });
  expect([pinnedReorderable(store.read()), order()]).toEqual([3, ["Ada", "Nora", "Weekend"]]);

  await service.fault({ procedure: "botSections/reorderChats", held: true });
  // Ada takes Weekend's place, which turns Ada, Nora, Weekend into Nora, Weekend, Ada. The next
  // line reads the tiles again, so its index 1 is Weekend and its index 0 is Nora, and the result
  // is Weekend, Nora, Ada.
  const first = reorderPinned(store, tiles()[0]!, tiles()[2]!);
  const second = reorderPinned(store, tiles()[1]!, tiles()[0]!);
  // The server still has the old order while the first call is held. A load at this point must not
  // put that order back.
  expect(await loadInbox(store)).toBeUndefined();
  expect(order()).toEqual(["Weekend", "Nora", "Ada"]);
  await rpc("me"); // by now the first call has left, and the second waits for it
  // The second reorder is still queued when the selection changes. It has to reach the space that
  // was current when it was made, and raise no alert.
  await selectSpace(bot("Iris")!.spaceId);
  await service.release();
  await Promise.all([first, second]);
  expect([store.read().me?.spaceId, alerts]).toEqual([bot("Iris")?.spaceId, []]);
  expect(order()).toEqual(["Weekend", "Nora", "Ada"]);
});

test("a refused reorder is taken back", async () => {
  const { store, tiles, order } = await openInbox();
  await service.fault({ procedure: "botSections/reorderChats", status: 403 });
  // Awaiting the reorder includes its closing load, which is what restores the server's order.
  await reorderPinned(store, tiles()[0]!, tiles()[1]!);
  expect(order()).toEqual(["Ada", "Weekend"]);
  expect(alerts).toMatchObject([{ title: "Could not update chat" }]);
});

test("a chat that the inbox has no record of is looked up in its own space", async () => {
  const { store, bot } = await openInbox();
  // With no spaces listed, nothing known covers Iris's space, so the chat has to be fetched.
  const known = { currentSpaceId: service.spaceId, current: store.read(), spaces: [] };
  const iris = bot("Iris")!;
  const found = await findOrganizeTarget("bot", iris, known, () => true);
  expect(found).toMatchObject({ spaceId: iris.spaceId, chat: { name: "Iris" }, sections: [] });
  // A callback that returns false plays a lookup that is no longer wanted. It ends in null instead
  // of a target.
  expect(await findOrganizeTarget("bot", iris, known, () => false)).toBeNull();
});
