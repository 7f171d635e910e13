import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { answerRequests, json } from "#tests/network.ts";
import { saveApiBase } from "../account/server-change.ts";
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
afterEach(() => void vi.unstubAllGlobals());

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
  expect(await integrationsCacheScope()).toMatchObject({ spaceId: "other", selectionId: "other" });
});

test("a failure is not remembered", async () => {
  answerRequests(() => json({ message: "Busy today" }, { status: 500 }));
  await expect(integrationsCacheScope()).rejects.toThrow("Busy today");
  answerRequests(() => json(me));
  expect(await integrationsCacheScope()).toMatchObject(me);
});

test("an answer for another space than the one on screen is no use", async () => {
  answerRequests(() => json(me));
  const asking = integrationsCacheScope().catch((error: Error) => error.message);
  await selectSpace("other");
  expect(await asking).toBe("Could not load integrations");
});
