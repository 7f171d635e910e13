import { act, renderHook, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { selectSpace } from "#client/session/space.ts";
import { resetConnectionCatalog } from "#client/stores/connection-catalog.ts";
import { namesUnknownMention } from "./unknown-mention.ts";
import { useThreadMentionCatalog } from "./use-mention-catalog.ts";

const server = vi.hoisted(() => ({
  answers: new Map<string, (input: { botId?: string }) => unknown>(),
  asked: [] as string[],
}));
vi.mock("#client/api/rpc.ts", () => ({
  async rpc(procedure: string, input: { botId?: string }) {
    server.asked.push(procedure);
    const answer = server.answers.get(procedure);
    if (!answer) throw new Error("refused");
    return answer(input);
  },
}));

const mail = { id: "c1", displayName: "Mail", connectorId: "x", provider: "mail" };
const listConnections = () => [{ ...mail, status: "connected" }];

beforeEach(async () => {
  server.asked.length = 0;
  server.answers.set("routines/list", ({ botId }) => [{ id: `daily of ${botId}` }]);
  server.answers.set("connections/list", listConnections);
  server.answers.set("connections/catalog", () => [
    { connectorId: "x", slug: "maps", name: "Maps", logo: null },
  ]);
  await selectSpace("one");
});
afterEach(resetConnectionCatalog);

const bots = ["a", "b"].map((id) => ({ id, name: id.toUpperCase() }));
const open = () => renderHook(() => useThreadMentionCatalog("screen", bots, true)).result;

test("loads once, when something is first mentioned", async () => {
  const catalog = open();
  expect(server.asked).toEqual([]);
  act(() => catalog.current.onMentionRequested());
  act(() => catalog.current.onMentionRequested());
  await waitFor(() => expect(catalog.current.connectors).toHaveLength(2));
  expect(catalog.current.routines).toEqual([
    { id: "daily of a", botName: "A" },
    { id: "daily of b", botName: "B" },
  ]);
  expect(catalog.current.connectors.map(({ name, authStatus }) => [name, authStatus])).toEqual([
    ["Mail", "connected"],
    ["Maps", "needs_auth"],
  ]);
  expect(server.asked.toSorted()).toEqual([
    "connections/catalog",
    "connections/list",
    "routines/list",
    "routines/list",
  ]);
});

test("keeps what it got when a part fails, and tries again at the next mention", async () => {
  server.answers.delete("connections/list");
  const catalog = open();
  act(() => catalog.current.onMentionRequested());
  await waitFor(() => expect(catalog.current.routines).toHaveLength(2));
  server.answers.set("connections/list", listConnections);
  await waitFor(() => {
    act(() => catalog.current.onMentionRequested());
    expect(catalog.current.connectors).toHaveLength(2);
  });
});

test("an app that was added while the chat was covered comes with the next mention", async () => {
  server.answers.set("connections/list", () => []);
  const { result, rerender } = renderHook(
    (focused) => useThreadMentionCatalog("screen", bots, focused),
    { initialProps: true },
  );
  const names = () => result.current.connectors.map(({ name }) => name);
  act(() => result.current.onMentionRequested());
  await waitFor(() => expect(names()).toEqual(["Maps"]));
  rerender(false);
  server.answers.set("connections/list", listConnections);
  server.asked.length = 0;
  await act(async () => rerender(true));
  expect(server.asked).toEqual([]);
  act(() => result.current.onMentionRequested());
  expect(names()).toEqual(["Maps"]);
  await waitFor(() => expect(names()).toEqual(["Mail", "Maps"]));
});

test("what another space has loaded is dropped", async () => {
  const answer = Promise.withResolvers<object[]>();
  server.answers.set("routines/list", () => answer.promise);
  const catalog = open();
  act(() => catalog.current.onMentionRequested());
  await waitFor(() => expect(server.asked).toContain("routines/list"));
  await selectSpace("two");
  await act(async () => answer.resolve([{ id: "old" }]));
  await waitFor(() => expect(catalog.current.connectors).toEqual([]));
  expect(catalog.current.routines).toEqual([]);
});

test.each([
  ["ask @ad and @everyone", false],
  ["mail a@example.com", false],
  ["run @Daily", true],
  ["@every", true],
])("%j names something that is no bot: %s", (text, isUnknown) => {
  const message = { blocks: [{ kind: "text" as const, text }] };
  const ada = [{ name: "Ada Lee" }];
  expect(namesUnknownMention([{ ...message, role: "user" }], ada)).toBe(isUnknown);
  expect(namesUnknownMention([{ ...message, role: "bot" }], ada)).toBe(false);
});
