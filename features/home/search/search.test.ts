/*
 * Tests search from the query to the opened chat: how rows are joined, how previews read, and what
 * the row opener does when something happens halfway. Rows come from a service set up for each
 * test, and navigation goes to a test router that records its steps. The opener tests share
 * openIris, which lets each of them act in the middle of an opening.
 */
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectedSpaceId, selectSpace } from "#client/session/space.ts";
import type { SearchHit } from "#contract/account/search.ts";
import { t } from "#i18n/t.ts";
import { KeyboardController } from "#platform/input/keyboard.tsx";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { createRowOpener } from "./row-opener.ts";
import { searchHitRowPreview } from "./search-hits.ts";
import { searchSheetRows } from "./search-rows.ts";
import { querySpaceSearch } from "./use-search.ts";

// Vitest hoists this above the imports, so the modules under test get the test router too.
vi.mock("expo-router", () => import("#tests/router.ts"));

const service = serviceForEachTest();

/**
 * Joins the same two sources as the sheet, but without the typing pause and without swallowing
 * errors: a failed search fails the test.
 */
async function rowsFor(query: string) {
  const { spaces } = await rpc("spaces/list");
  return searchSheetRows(spaces, query, await querySpaceSearch(query), t);
}

test("a chat is listed once, before what the server finds in chats", async () => {
  // The full stop belongs to the sentence: the link found below must come without it.
  const text = "Ask Nora, see https://example.com/nora.";
  await rpc("threads/send", { botId: service.botId, text, clientNonce: "1" });
  const rows = await rowsFor(" NORA ");
  const told = rows.map(({ title, label }) => `${title}, ${label}`);
  // The bot's chat matches in the inbox, so a conversation hit for it must not add a second row.
  expect(told.filter((row) => row === "Nora, Bot")).toHaveLength(1);
  expect(rows.find(({ kind }) => kind === "link")).toMatchObject({
    title: "https://example.com/nora",
    preview: `Ada: ${text}`,
    spaceId: service.spaceId,
    destination: { pathname: "/thread", params: { name: "Ada", messageId: expect.any(String) } },
  });
  expect(await rowsFor("tokyo")).toMatchObject([
    { label: "Routine", destination: { pathname: "/routine", params: { botName: "Ada" } } },
  ]);
  expect(await querySpaceSearch("new icons")).toEqual([]); // that was said in another space
});

// In the first case the picture's data is cut off before its closing bracket. In the second
// nothing but data is left, so the name stands without a colon. In the third `metadata:` must not
// be taken for `data:`, and the empty group name hides the bot's.
test.each<[Partial<SearchHit>, string]>([
  [{ botName: "Ada", snippet: "See ![a **b**](data:image/png;base64,AAAA" }, "Ada: See"],
  [{ botName: "Ada", snippet: "DATA:text/plain,abc" }, "Ada"],
  [{ groupName: "", botName: "Ada", snippet: "*metadata:a,b*" }, "metadata:a,b"],
])("the preview of %j", (hit, preview) => {
  expect(searchHitRowPreview({ kind: "message", title: "", snippet: "", ...hit })).toBe(preview);
});

/** Opens Iris, of another space. `meanwhile` happens while the keyboard goes down. */
async function openIris(meanwhile: (opener: ReturnType<typeof createRowOpener>) => unknown) {
  const [iris] = await rowsFor("iris");
  const opener = createRowOpener();
  // Applies to one call only, so a second opening started by `meanwhile` can't run `meanwhile`
  // again.
  vi.spyOn(KeyboardController, "dismiss").mockImplementationOnce(async () => {
    await meanwhile(opener);
  });
  // The sheet does this when it gains focus.
  opener.allow();
  await opener.open(iris!);
  return { opener, studio: iris?.spaceId };
}

test("a result opens in its own space, and a second tap does nothing", async () => {
  const [milo] = await rowsFor("milo");
  const { studio } = await openIris((opener) => opener.open(milo!));
  expect(selectedSpaceId()).toBe(studio);
  // toMatchObject also compares the length of an array, so this proves that Milo was not opened as
  // well.
  expect(stack.steps).toMatchObject([["dismissTo", { params: { name: "Iris", spaceId: studio } }]]);
});

test("closing the sheet meanwhile gives the space back", async () => {
  await openIris((opener) => opener.block());
  expect([selectedSpaceId(), stack.steps]).toEqual([service.spaceId, []]);
});

test("a selection made elsewhere wins", async () => {
  const { id } = await rpc("spaces/create", { name: "Third" });
  const { opener } = await openIris(() => selectSpace(id));
  // The opener is ready again after giving way, so another row can still be opened.
  expect([selectedSpaceId(), stack.steps, opener.isReady()]).toEqual([id, [], true]);
});
