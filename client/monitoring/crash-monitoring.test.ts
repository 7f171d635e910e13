/*
 * Tests crash monitoring and the early error handler together, through simulated launches of the
 * app. Each launch loads fresh modules around a fake crash client, while the saved map outlives
 * them as the device's storage does. A test throws or reports errors, answers the configuration
 * request with a fake fetch, and then looks at what reached the client, the next error handler or
 * the storage.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type {
  CrashClient,
  CrashClientOptions,
  CrashReport,
} from "#platform/runtime/crash-client.ts";
import type { ErrorHandler } from "#platform/runtime/error-handler.ts";
import type { UpdateLogEntry } from "#platform/runtime/updates.ts";

const server = "https://agents.example";
const signedIn = { authorization: "Bearer mine" };
const identity = {
  applicationId: "app",
  nativeApplicationVersion: "1.0",
  nativeBuildVersion: "7",
};

/**
 * Shared by the launches within one test, which is how a second launch finds what the first one
 * left.
 */
const saved = new Map([["velmorix.api_base", server]]);
const store = {
  readNow: (key: string) => saved.get(key) ?? null,
  writeNow: (key: string, value: string) => void saved.set(key, value),
};

/**
 * Builds a new Response for each call, since a body can be read only once.
 */
const config = (dsn = "https://key@reports.example/1", more = {}) =>
  vi.fn<typeof fetch>(async () => Response.json({ dsn, ...more }));
const offline = vi.fn<typeof fetch>(async () => Promise.reject(new TypeError("Failed to fetch")));

/** A start of the app on a phone, whose crash client keeps what it is given. */
async function launch({ log }: { log?: UpdateLogEntry[] } = {}) {
  // Drops the module state of the launch before, such as the queue, the client and the flag that
  // the handler is installed. Without this a second launch would install nothing.
  vi.resetModules();
  const reports: ({ message: string } & CrashReport)[] = [];
  const ended: unknown[] = [];
  let options: CrashClientOptions | undefined;
  let handler: ErrorHandler | undefined;
  const crashClient: CrashClient = {
    platform: "android",
    start: (given) => void (options = given),
    capture(error, report) {
      reports.push({ message: error instanceof Error ? error.message : String(error), ...report });
    },
    setTags() {},
    setUser() {},
    flush: async () => true,
    close: async () => {},
  };
  // doMock is not hoisted and affects only later imports, so the modules under test are imported
  // after the mocks are in place.
  vi.doMock("#platform/runtime/crash-client.ts", () => ({ crashClient }));
  // Without a log the channel is not "diagnostic", and reportWaiting returns before it looks at
  // update errors.
  vi.doMock("#platform/runtime/updates.ts", () => ({
    appUpdates: { channel: log ? "diagnostic" : null, readLog: async () => log },
  }));
  // The handler from get stands for the one that ends the app, so ended records when that would
  // happen. The one given to set is what throwUncaught calls.
  vi.doMock("#platform/runtime/error-handler.ts", () => ({
    globalErrorHandler: () => ({
      get: () => (error: unknown) => void ended.push(error),
      set: (given: ErrorHandler) => void (handler = given),
    }),
  }));
  const monitoring = await import("./crash-monitoring.ts");
  const { installMobileEarlyErrorReporting } = await import("./early-errors.ts");
  installMobileEarlyErrorReporting(store, identity);
  return {
    ...monitoring,
    reports,
    ended,
    throwUncaught: (error: unknown, isFatal: boolean) => handler?.(error, isFatal),
    options: () => options,
    messages: () => reports.map(({ message }) => message),
  };
}

beforeEach(() => {
  saved.clear();
  saved.set("velmorix.api_base", server);
});

test("the first twenty failures wait for the server's word, also while the person signs in", async () => {
  const app = await launch();
  // There are 21 reports for 20 places: "0" to "19" wait and "20" is dropped. The failed request
  // leaves them waiting, so the same question may be asked again.
  for (let index = 0; index < 21; index += 1) app.reportMobileError(String(index), "voice.turn");
  await app.configureMobileMonitoring(server, {}, offline);
  const userId = "a".repeat(64);
  const answer = config(undefined, { userId, environment: "test" });
  await app.configureMobileMonitoring(server, {}, answer);
  await app.configureMobileMonitoring(server, {}, answer);
  // The second call with the same server and headers finds the configuration done and doesn't
  // fetch.
  expect(answer).toHaveBeenCalledTimes(1);
  expect(app.messages()).toEqual(Array.from({ length: 20 }, (_, index) => String(index)));
  expect(app.reports[0]?.tags).toEqual({ operation: "voice.turn", surface: "mobile" });
  expect(app.options()).toMatchObject({
    address: "https://key@agents.example/api/monitoring/native/mobile/0",
    environment: "test",
  });

  // New headers make a new configuration. As the one before was in force, the reporter goes back
  // to queuing until the new answer is there. "meanwhile" waits for it, but the connection failure
  // under "rpc.transport" is dropped at once.
  const signingIn = app.configureMobileMonitoring(server, signedIn, answer);
  app.reportMobileError("meanwhile", "react.render", { part: "chat" });
  app.reportMobileError(new TypeError("Failed to fetch"), "rpc.transport");
  await signingIn;
  expect(app.messages().slice(20)).toEqual(["meanwhile"]);
});

test("the filter keeps back what was given up, and what belongs to another session", async () => {
  const app = await launch();
  const userId = "a".repeat(64);
  await app.configureMobileMonitoring(server, signedIn, config(undefined, { userId }));
  const filter = app.options()!.filter;
  const timeout = Object.assign(new Error("late"), { name: "TimeoutError" });
  // The filter writes tags onto the event it gets, so each call below is given its own copy.
  const event = { type: undefined, user: { email: "ada@example.com" } };
  expect(filter({ ...event }, new Error("x"))?.user).toEqual({ id: userId, ip_address: null });
  expect(filter({ ...event }, new Error("x", { cause: timeout }))).toBeNull();
  // A fatal event passes even when its error is a timeout, which would otherwise count as an
  // abandoned request.
  expect(filter({ ...event, level: "fatal" }, timeout)).not.toBeNull();
  const tags = { "startup.previous_launch": "true" };
  // The user id is withheld, because someone else may have been signed in during the launch
  // before.
  expect(filter({ ...event, tags }, "x")?.user).toEqual({ ip_address: null });
  app.resetMobileMonitoring();
  expect(filter({ ...event }, new Error("x"))).toBeNull();
});

test("a server without a key hears nothing until another answer", async () => {
  const app = await launch();
  app.reportMobileError("early", "voice.turn");
  await app.configureMobileMonitoring(server, {}, config(""));
  app.reportMobileError("off", "voice.turn");
  // Another server resets the reporter from dropping to queuing. The request fails, so the next
  // report waits until that server answers.
  await app.configureMobileMonitoring("https://other.example", {}, offline);
  app.reportMobileError("for the other", "voice.turn");
  await app.configureMobileMonitoring("https://other.example", {}, config());
  expect(app.messages()).toEqual(["for the other"]);
});

test("what ends the app is sent first, or else by the next launch", async () => {
  vi.useFakeTimers();
  const app = await launch();
  const error = new Error("broken token=1");
  app.throwUncaught(error, true);
  app.throwUncaught(new Error("consequence"), true);
  // No client ever starts here, so the handler waits out the full 2000 ms. The second fatal error
  // is swallowed, as the first is already ending the app.
  await vi.advanceTimersByTimeAsync(1999);
  expect(app.ended).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(app.ended).toEqual([error]);
  vi.useRealTimers();

  const next = await launch();
  await next.configureMobileMonitoring(server, {}, config());
  expect(next.reports).toEqual([
    {
      message: "broken token=[Redacted]",
      fatalBy: "onerror",
      release: "app@1.0+7",
      dist: "7",
      tags: {
        operation: "mobile.startup",
        surface: "mobile",
        "startup.previous_launch": "true",
      },
    },
  ]);
  // The stored error is cleared after a flush that configuring doesn't wait for, hence the
  // polling.
  await vi.waitUntil(() => saved.get("velmorix.startup-error") === "");
});

test("a client that starts in time sends the error before the app ends", async () => {
  const app = await launch();
  app.throwUncaught(new Error("broken"), true);
  await app.configureMobileMonitoring(server, {}, config());
  // Starting the client wakes the waiting handler, which flushes, forgets the stored error and
  // only then lets the app end.
  await vi.waitUntil(() => app.ended.length === 1);
  expect(app.reports).toMatchObject([{ message: "broken", fatalBy: "onerror" }]);
  expect(app.reports[0]?.tags).not.toHaveProperty("startup.previous_launch");
  expect(saved.get("velmorix.startup-error")).toBe("");
});

test("an error that happened with another server stays with it", async () => {
  vi.useFakeTimers();
  const app = await launch();
  // JSON writes each quote as two characters, so this stack alone would take 18000. The stored
  // entry must still fit in 8192.
  app.throwUncaught(Object.assign(new Error("x".repeat(5000)), { stack: '"'.repeat(9000) }), true);
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();
  expect(saved.get("velmorix.startup-error")?.length).toBeLessThanOrEqual(8192);
  saved.set("velmorix.api_base", "https://other.example");
  const next = await launch();
  await next.configureMobileMonitoring("https://other.example", {}, config());
  expect(next.reports).toEqual([]);
});

function entry(message: string, age: number, code = "JSRuntimeError"): UpdateLogEntry {
  // An age below 1000 lies ahead of now: 100 gives 900 ms from now, while 5000 gives 4000 ms ago.
  return { code, level: "fatal", message, timestamp: Date.now() + 1000 - age };
}

test("the newest failure of an update is reported once", async () => {
  // "c" is the newest but has another code, so "b" is the one expected. The second launch reads
  // the same log and must report nothing.
  const log = [entry("old", 5000), entry("a", 500), entry("b", 100), entry("c", 0, "Unknown")];
  const app = await launch({ log });
  await app.configureMobileMonitoring(server, {}, config());
  expect(app.reports).toMatchObject([{ message: "b", fatalBy: "expo.error_recovery" }]);
  const next = await launch({ log });
  await next.configureMobileMonitoring(server, {}, config());
  expect(next.reports).toEqual([]);
});
