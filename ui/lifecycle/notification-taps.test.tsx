/*
 * Sends taps through a fake notification module and notes the routes that the mocked router is
 * given. `remembered` plays the response that the system keeps, and `tap` the listener that the
 * hook registers. Keys of opened taps live in the module and outlast a test, so the tests use
 * different ids.
 */
import { renderHook, waitFor } from "@testing-library/react";
import { beforeEach, expect, test, vi } from "vitest";
import { clearSessionToken, saveSessionToken } from "#client/session/session.ts";
import { type NotificationResponse, notifications } from "#platform/device/notifications.ts";
import { openNotificationResponse, useNotificationResponses } from "./notification-taps.ts";

const opened = vi.hoisted(() => [] as unknown[]);
vi.mock("expo-router", () => ({ router: { navigate: (route: unknown) => opened.push(route) } }));

let remembered: NotificationResponse | null;
let tap: (response: NotificationResponse) => void;

beforeEach(async () => {
  opened.length = 0;
  notifications.lastResponse = () => remembered;
  notifications.clearLastResponse = () => (remembered = null);
  notifications.onResponse = (listener) => {
    tap = listener;
    return () => {};
  };
  await saveSessionToken("token");
});

/**
 * A blank delivery id leaves the plain id as the key.
 */
const response = (id: string, deliveryId = ""): NotificationResponse => ({
  id,
  data: { botId: "b", deliveryId },
  isDefaultAction: true,
});

test("the tap that started the app opens once the screens are there, and only once", async () => {
  remembered = response("start");
  const { rerender } = renderHook(useNotificationResponses, { initialProps: false });
  expect(opened).toEqual([]);
  rerender(true);
  // The first report took the key before it waited for the token, so this second one is turned
  // away even while the first is still under way.
  tap(response("start"));
  await waitFor(() => expect(remembered).toBeNull());
  expect(opened).toEqual([{ pathname: "/thread", params: { botId: "b" } }]);
});

test("a notification that is delivered again opens again", async () => {
  expect(await openNotificationResponse(response("n", "1"))).toBe(true);
  // The delivery id is trimmed, so this has the same key as the call before.
  expect(await openNotificationResponse(response("n", " 1 "))).toBe(false);
  expect(await openNotificationResponse(response("n", "2"))).toBe(true);
});

test("a tap of somebody who is signed out is forgotten, and can be repeated after signing in", async () => {
  await clearSessionToken();
  remembered = response("out");
  // Without a token the key is given back, which lets the same id open later. The remembered
  // response is cleared all the same, or it would be taken up again at the next chance.
  expect(await openNotificationResponse(remembered)).toBe(false);
  expect(remembered).toBeNull();
  expect(opened).toEqual([]);
  await saveSessionToken("token");
  expect(await openNotificationResponse(response("out"))).toBe(true);
});
