/*
 * Runs the notification settings hook against a fake native service whose read fails and whose
 * writes are recorded. It shows that a refused change is rolled back to the last stored settings,
 * not to the defaults.
 */
import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import type { LiveNotificationSettings } from "#platform/runtime/native-modules.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { useNotificationSettings } from "./use-notification-settings.ts";

/**
 * Hoisted, because the mock factories run before the ordinary constants of this module exist.
 */
const stored = vi.hoisted((): LiveNotificationSettings[] => []);

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/runtime/native-modules.ts", () => ({
  networkCache: () => null,
  notificationService: () => ({
    getSettings: () => Promise.reject(new Error("unreadable")),
    setSettings: async (settings: LiveNotificationSettings) => void stored.push(settings),
    resume: async () => {},
    stop: async () => {},
  }),
}));

serviceForEachTest({ upTo: "session" });

test("a switch that the system refuses goes back to what was stored last", async () => {
  const { result } = renderHook(useNotificationSettings);
  await waitFor(() => expect(result.current.isLoaded).toBe(true));
  act(() => result.current.change({ messages: false }));
  // The first change has to be stored before the second begins, or there would be no newer state
  // to go back to.
  await waitFor(() => expect(stored).toHaveLength(1));
  act(() => result.current.change({ liveConnection: true }));
  // The switch moves at once, before the refusal is known.
  expect(result.current.settings.liveConnection).toBe(true);
  await waitFor(() => expect(result.current.error).toBe("Android blocked notifications."));
  expect(result.current.settings).toMatchObject({ liveConnection: false, messages: false });
});
