/*
 * Tests the unread count and when it reaches the launcher, with fakes that record each call in
 * `launcher`. The badge module remembers its last count between tests, so it is made to forget
 * before each one.
 */
import { beforeEach, expect, test } from "vitest";
import { notifications } from "#platform/device/notifications.ts";
import {
  appBadgeGeneration,
  clearAppBadge,
  forgetAppBadge,
  syncAppBadge,
  syncInboxAppBadge,
  unreadChatCount,
} from "./app-badge.ts";

let launcher: number[];
let isSupported: boolean;

beforeEach(() => {
  launcher = [];
  isSupported = true;
  notifications.setBadgeCount = async (count) => {
    launcher.push(count);
    return isSupported;
  };
  notifications.clear = async () => void launcher.push(0);
  forgetAppBadge();
});

test("the count goes over all chats of all spaces", () => {
  const [read, unread] = [{ unread: false }, { unread: true }];
  const spaces = [
    { bots: [unread, read, unread], groups: [] },
    { bots: [read], groups: [unread] },
  ];
  expect(unreadChatCount(spaces)).toBe(3);
});

test("the same count is set again only after a failure or a return to the app", async () => {
  await syncAppBadge(2);
  await syncAppBadge(2);
  expect(launcher).toEqual([2]);
  forgetAppBadge();
  // A refused count isn't remembered, so both of the next calls get through.
  isSupported = false;
  await syncAppBadge(2);
  await syncAppBadge(2);
  expect(launcher).toEqual([2, 2, 2]);
});

test("an inbox that was loading at sign-out leaves the badge alone", async () => {
  // Clearing moves the generation on, so the 5 that was loading under the old one is dropped. The
  // 0 comes from the clearing itself.
  const before = appBadgeGeneration();
  await clearAppBadge();
  await syncInboxAppBadge(5, before);
  expect(launcher).toEqual([0]);
});
