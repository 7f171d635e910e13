/*
 * Checks when a notification may interrupt, which ones go away once a chat is read, and what the
 * native service is told. A fake service collects its calls in `told`, and most expectations
 * compare that list. Each test gets a new fake, but the open chat, the handed-over target and the
 * installed handler live in the module under test and pass from one test to the next, so the tests
 * depend on their order.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { notifications } from "#platform/device/notifications.ts";
import * as nativeModules from "#platform/runtime/native-modules.ts";
import {
  DEFAULT_LIVE_NOTIFICATION_SETTINGS,
  getLiveNotificationSettings,
  openLiveNotificationSettings,
  resumeLiveNotifications,
  setLiveNotificationSettings,
} from "./live-notifications.ts";
import {
  configureForegroundNotifications,
  dismissThreadNotifications,
  notificationTargetsThread,
  setOpenNotificationThread,
} from "./thread-notifications.ts";

// With `spy` the module keeps its real exports, and `notificationService` can still be given
// another return value.
vi.mock(import("#platform/runtime/native-modules.ts"), { spy: true });

/** The native service, as far as these tests need one. It writes down what it is told. */
function createService() {
  const told: unknown[][] = [];
  const tell =
    (name: string) =>
    async (...values: unknown[]) =>
      void told.push([name, ...values]);
  const service: nativeModules.NotificationService = {
    getSettings: async () => DEFAULT_LIVE_NOTIFICATION_SETTINGS,
    setSettings: tell("setSettings"),
    resume: tell("resume"),
    stop: tell("stop"),
    setOpenThread: tell("setOpenThread"),
    openSettings: tell("openSettings"),
    canPostPromotedNotifications: async () => true,
    startCall: async () => false,
    stopCall: async () => {},
    openPromotedSettings: tell("openPromotedSettings"),
  };
  return { service, told };
}

let native: ReturnType<typeof createService>;
beforeEach(() => {
  native = createService();
  vi.mocked(nativeModules.notificationService).mockReturnValue(native.service);
});
afterEach(() => void vi.restoreAllMocks());

// Two thread ids decide before the bot is looked at, so the third row is false although the bot is
// the same. A group message isn't about its bot's own chat, and data without a thread id falls
// back to the bot.
test.for([
  [{ threadId: "t" }, { threadId: "t", botId: "b" }, true],
  [{ "velmorix.threadId": "t" }, { threadId: "t" }, true],
  [{ threadId: "other", botId: "b" }, { threadId: "t", botId: "b" }, false],
  [{ groupId: "g" }, { groupId: "g" }, true],
  [{ groupId: "g", botId: "b" }, { botId: "b" }, false],
  [{ botId: "b" }, { botId: "b", threadId: "t" }, true],
  [{}, {}, false],
  [null, { botId: "b" }, false],
] as const)("%o is about %o: %s", ([data, target, expected]) => {
  expect(notificationTargetsThread(data, target)).toBe(expected);
});

test("what is on screen doesn't interrupt", async () => {
  // The spy has to be there before the first configuration, because `isConfigured` is never reset.
  const install = vi.spyOn(notifications, "setForegroundHandler");
  configureForegroundNotifications();
  configureForegroundNotifications();
  expect(install).toHaveBeenCalledOnce();
  const shows = install.mock.calls[0]![0];
  // Set after the handler was installed: the handler looks up the open chat at each call.
  await setOpenNotificationThread({ botId: "b", threadId: "t" });
  expect(shows({ threadId: "t" })).toBe(false);
  expect(shows({ threadId: "u", botId: "b" })).toBe(true);
  expect(shows({ threadId: "u", kind: "completion" })).toBe(false);
});

test("the native service hears of an open chat once, and again after a failure", async () => {
  const target = { botId: "b", threadId: "t2" };
  await setOpenNotificationThread(target);
  // A copy, because targets are compared by their ids and not by identity. The thread differs from
  // the one the test before left handed over, so the first call does go out.
  await setOpenNotificationThread({ ...target });
  expect(native.told).toEqual([["setOpenThread", "b", "t2"]]);

  native.service.setOpenThread = () => Promise.reject(new Error("Busy"));
  await expect(setOpenNotificationThread(null)).rejects.toThrow("Busy");
  native.service.setOpenThread = async (...values) => void native.told.push(values);
  // Had the rejected call counted as known, this equal target would return early and the service
  // would hear nothing.
  await setOpenNotificationThread(null);
  expect(native.told.at(-1)).toEqual([null, null]);
});

test("reading a chat removes its notifications", async () => {
  vi.spyOn(notifications, "shown").mockResolvedValue([
    { id: "1", data: { threadId: "t" } },
    { id: "2", data: { threadId: "u" } },
    { id: "3", data: null },
  ]);
  const dismissed: string[] = [];
  vi.spyOn(notifications, "dismiss").mockImplementation(async (id) => void dismissed.push(id));
  await dismissThreadNotifications({ threadId: "t" });
  // An empty target returns before the shown notifications are even read.
  await dismissThreadNotifications({});
  expect(dismissed).toEqual(["1"]);
});

test("a token never goes to the live service for an open address", async () => {
  // Without a token, or over plain http, nothing is told. The third call gets through, with the
  // trailing slash removed and the language added.
  await resumeLiveNotifications("https://a.example", "", "s");
  await resumeLiveNotifications("http://a.example", "mine", "s");
  await resumeLiveNotifications("https://a.example/", "mine", "s");
  expect(native.told).toEqual([["resume", "https://a.example", "mine", "s", "en"]]);
});

test("live notifications need the permission", async () => {
  const settings = { ...DEFAULT_LIVE_NOTIFICATION_SETTINGS, liveConnection: true };
  const save = () => setLiveNotificationSettings(settings, "https://a.example", "mine", "s");
  await expect(save()).rejects.toThrow("Android blocked notifications.");
  // The refusal comes before the settings reach the service.
  expect(native.told).toEqual([]);
  vi.spyOn(notifications, "requestPermission").mockResolvedValue(true);
  await save();
  expect(native.told).toEqual([["setSettings", settings, "https://a.example", "mine", "s", "en"]]);
});

test("a build without the native service shows the defaults, and the system's settings", async () => {
  vi.mocked(nativeModules.notificationService).mockReturnValue(null);
  expect(await getLiveNotificationSettings()).toEqual(DEFAULT_LIVE_NOTIFICATION_SETTINGS);
  const open = vi.spyOn(notifications, "openSettings").mockResolvedValue();
  await openLiveNotificationSettings();
  expect(open).toHaveBeenCalledOnce();
});
