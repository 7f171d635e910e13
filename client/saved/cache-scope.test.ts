/*
 * Checks how the scope of saved data is found: from the server's answer to "me", from what is
 * stored, and from the selected space. Before each test a token is saved and the selection
 * cleared, so the answer's own space counts until `selectSpace` names another. The number of
 * requests tells whether an answer was shared or already known.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { secureStore } from "#platform/device/secure-store.ts";
import { answerRequests, json } from "#tests/network.ts";
import { saveApiBase } from "../account/server-change.ts";
import { captureApiRequestContext } from "../api/request-context.ts";
import { rpc } from "../api/rpc.ts";
import { saveSessionToken } from "../session/session.ts";
import { clearSpace, selectSpace } from "../session/space.ts";
import {
  integrationsCacheScope,
  isIntegrationsScopeCurrent,
  persistedIntegrationsCacheScope,
} from "./cache-scope.ts";

const me = { userId: "u", spaceId: "home" };

beforeEach(async () => {
  await saveApiBase("agents.example");
  await saveSessionToken("mine");
  await clearSpace();
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test("who the person is gets asked once, and is known from then on", async () => {
  const sent = answerRequests(() => json(me));
  const [scope, same] = await Promise.all([integrationsCacheScope(), integrationsCacheScope()]);
  expect(scope).toMatchObject({ ...me, apiBase: "https://agents.example", selectionId: null });
  expect(same).toEqual(scope);
  expect(await persistedIntegrationsCacheScope()).toEqual(scope);
  expect(sent).toHaveLength(1);

  await selectSpace("other");
  expect(isIntegrationsScopeCurrent(scope)).toBe(false);
  expect(await persistedIntegrationsCacheScope()).toBeNull();
  // The selected space wins over "home", where the server puts the person.
  expect(await integrationsCacheScope()).toMatchObject({ spaceId: "other", selectionId: "other" });
});

test("whoever has asked first has asked for all, and the device stores the answer once", async () => {
  const sent = answerRequests(() => json(me));
  const write = vi.spyOn(secureStore, "write");
  await Promise.all([rpc("me"), rpc("me")]);
  expect(await integrationsCacheScope()).toMatchObject(me);
  // Direct calls of `rpc` are not shared, which makes two requests; the scope then adds no third.
  expect([sent.length, write.mock.calls.length]).toEqual([2, 1]);

  // Settings of another space ask there, which says nothing about the selected one.
  await rpc("me", {}, { requestContext: await captureApiRequestContext("other") });
  expect(await integrationsCacheScope()).toMatchObject(me);
  await saveSessionToken("another person's");
  await integrationsCacheScope();
  // Two at first, one for the other space, and one because the new token makes the person unknown
  // again.
  expect(sent).toHaveLength(4);
});

test("a failure is not remembered", async () => {
  answerRequests(() => json({ message: "Busy today" }, { status: 500 }));
  await expect(integrationsCacheScope()).rejects.toThrow("Busy today");
  // A question that fails is let go as well, so this call asks anew instead of getting the old
  // rejection.
  answerRequests(() => json(me));
  expect(await integrationsCacheScope()).toMatchObject(me);
});

test("an answer for another space than the one on screen is no use", async () => {
  answerRequests(() => json(me));
  // The selection is noted before the wait and compared after it. The catch is attached at once,
  // so that the rejection can't go unhandled meanwhile.
  const asking = integrationsCacheScope().catch((error: Error) => error.message);
  await selectSpace("other");
  expect(await asking).toBe("Could not load integrations");
});
