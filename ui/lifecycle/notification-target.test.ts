/*
 * Pins down how payloads, responses and links become a route or null, and which id the stack gives
 * a route.
 */
import { expect, test } from "vitest";
import {
  notificationOpenTarget,
  notificationOpenTargetFromLink,
  notificationResponseRoute,
  threadRouteId,
} from "./notification-target.ts";

// A group wins over a bot, and the bot's id is then left out. Values are trimmed. A blank `botId`
// isn't made up for by the prefixed one, and a thread without a bot opens nothing.
test.each([
  [
    { groupId: "g", botId: "b" },
    { pathname: "/group-thread", params: { groupId: "g" } },
  ],
  [
    { "velmorix.botId": "b", "velmorix.threadId": " t ", spaceId: "s", name: "Ada" },
    { pathname: "/thread", params: { botId: "b", threadId: "t", spaceId: "s", name: "Ada" } },
  ],
  [{ botId: " ", "velmorix.botId": "b" }, null],
  [{ threadId: "t" }, null],
  [[{ botId: "b" }], null],
  [null, null],
])("%j opens %j", (payload, target) => {
  expect(notificationOpenTarget(payload)).toEqual(target);
});

test("the buttons of a notification open nothing", () => {
  const response = { id: "n", data: { botId: "b" }, isDefaultAction: false };
  expect(notificationResponseRoute(response)).toBeNull();
});

// Of a repeated parameter the last one counts. The link's form may vary in its slashes, but not in
// its scheme.
test.each([
  ["tovela://thread?botId=a&botId=b&groupId=g", { pathname: "/thread", params: { botId: "b" } }],
  ["tovela:/group-thread/?groupId=g", { pathname: "/group-thread", params: { groupId: "g" } }],
  ["tovela://account?botId=b", null],
  ["https://thread?botId=b", null],
  ["thread", null],
])("the link %s opens %j", (link, target) => {
  expect(notificationOpenTargetFromLink(link)).toEqual(target);
});

// Thread `t` is missing from the id, so two threads of bot `b` share one. The route's name keeps a
// group with the same id apart.
test("the stack tells chats apart, not threads of one chat", () => {
  expect(threadRouteId("thread", { botId: "b", threadId: "t" })).toBe('["thread","b"]');
  expect(threadRouteId("group-thread", { groupId: "b" })).not.toBe('["thread","b"]');
  expect(threadRouteId("thread", { botId: ["b"] })).toBeUndefined();
});
