/*
 * Checks how cached answers are bound to a server, a session and a space, and what becomes of a
 * fetch when one of these or the data changes under it. The tests send procedure calls through the
 * real query functions and replace only the network, either with instant answers or with answers
 * let go by hand. The number of requests sent shows what came from the cache. The query client is
 * shared by the whole file, so it is emptied before each test.
 */
import { CancelledError, type QueryKey } from "@tanstack/react-query";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { answerRequests, json } from "#tests/network.ts";
import { saveApiBase } from "../account/server-change.ts";
import { saveSessionToken } from "../session/session.ts";
import { clearSpace, selectSpace } from "../session/space.ts";
import { clearQueries, fetchFresh, queryClient, rpcQuery, writeSaved } from "./queries.ts";

beforeEach(async () => {
  await saveApiBase("agents.example");
  await saveSessionToken("mine");
  await clearSpace();
  clearQueries();
});
afterEach(() => void vi.unstubAllGlobals());

/** Each call gets the next number, in the order in which the test lets them go. */
function answerByHand() {
  const waiting: ((output: unknown) => void)[] = [];
  const sent = answerRequests(
    () => new Promise((resolve) => waiting.push((output) => resolve(json(output)))),
  );
  // Waits for the request first, since it leaves only after the query has captured its request
  // context.
  const answer = async (index: number, output: unknown) => {
    await vi.waitUntil(() => waiting[index]);
    waiting[index]?.(output);
  };
  return { sent, answer };
}

const read = () => queryClient.fetchQuery(rpcQuery("bots/listArchived"));

test("an answer is kept for its own space", async () => {
  const sent = answerRequests(({ headers }) => json([headers.get("x-tovela-space-id")]));
  expect([await read(), await read()]).toEqual([[null], [null]]);
  // A left out input and an undefined one both become {} in the key, so they share one entry.
  expect(rpcQuery("bots/listArchived").queryKey).toEqual(
    rpcQuery("bots/listArchived", undefined).queryKey,
  );
  // Built before the switch, so its scope stays that of no selected space.
  const old = rpcQuery("bots/listArchived");
  await selectSpace("work");
  expect(await read()).toEqual(["work"]);
  expect(await queryClient.fetchQuery(rpcQuery("bots/listArchived", undefined, "home"))).toEqual([
    "home",
  ]);
  // The scope is checked before the request too, so this fails without a fourth one.
  await expect(fetchFresh(queryClient, old)).rejects.toThrow("Something went wrong");
  expect(sent).toHaveLength(3);
});

test("an answer that comes after the space has changed is dropped", async () => {
  const { answer } = answerByHand();
  const query = rpcQuery("bots/listArchived");
  const reading = queryClient.fetchQuery(query).catch((error: Error) => error.message);
  await vi.waitUntil(() => queryClient.isFetching());
  await selectSpace("work");
  await answer(0, ["old"]);
  expect(await reading).toBe("Something went wrong. Try again.");
  expect(queryClient.getQueryData(query.queryKey)).toBeUndefined();
});

test("the newest refresh answers for those that it replaced", async () => {
  const { answer, sent } = answerByHand();
  const query = rpcQuery("bots/listArchived");
  // As a plain QueryKey it loses the data type that `queryOptions` ties to it, so `setQueryData`
  // takes the sample list.
  const key: QueryKey = query.queryKey;
  queryClient.setQueryData(key, ["old"]);
  const first = fetchFresh(queryClient, query);
  await vi.waitUntil(() => sent.length === 1);
  const second = fetchFresh(queryClient, query);
  await vi.waitUntil(() => sent.length === 2);
  // With `reuse` it joins request 1 instead of cancelling it, so no third request is sent.
  const joined = fetchFresh(queryClient, query, { reuse: true });
  await answer(1, ["new"]);
  // Request 0 is never answered: the first refresh is cancelled, finds a later one under the same
  // key and waits for that.
  expect(await Promise.all([first, second, joined])).toEqual([["new"], ["new"], ["new"]]);
  expect(sent).toHaveLength(2);
});

test("what was saved is not undone by an older answer", async () => {
  const { answer, sent } = answerByHand();
  const query = rpcQuery("bots/listArchived");
  const key: QueryKey = query.queryKey;
  queryClient.setQueryData(key, ["old"]);
  const reading = fetchFresh(queryClient, query).catch((error: unknown) => error);
  await vi.waitUntil(() => sent.length === 1);
  await writeSaved<unknown[]>(queryClient, query.queryKey, (before = []) => [...before, "saved"]);
  await answer(0, ["older"]);
  // No later refresh took over here, so the cancellation itself reaches the caller.
  expect(await reading).toBeInstanceOf(CancelledError);
  expect(queryClient.getQueryData(query.queryKey)).toEqual(["old", "saved"]);
});
