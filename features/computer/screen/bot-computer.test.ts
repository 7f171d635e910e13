import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { saveApiBase } from "#client/account/server-change.ts";
import { clearSessionToken, saveSessionToken } from "#client/session/session.ts";
import type { ComputerStatus } from "#contract/computers/computer.ts";
import { alerts } from "#tests/alerts.ts";
import { answerRequests, json, noAnswer } from "#tests/network.ts";
import { screenConnectionId } from "../page/screen-url.ts";
import { createBotComputer } from "./bot-computer.ts";

vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const MINUTE = 60_000;
const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);
const refusal = (status: number) => () => json({ message: "Not now." }, { status });

beforeEach(async () => {
  await saveApiBase("https://a.test");
  await saveSessionToken("token");
  vi.useFakeTimers({ now: 0 });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A server on the fake clock. `odd` has the answers that differ from the usual ones. */
async function visit(state: ComputerStatus["state"] = "running", odd: Answers = {}) {
  const status: Partial<ComputerStatus> = { botId: "bot", state, screenAvailable: true };
  const change = (changes: Partial<ComputerStatus>) => json(Object.assign(status, changes));
  const usual: Answers = {
    boot: () => change({ state: "running" }),
    takeover: () =>
      change({
        controlHolder: "user",
        controlBotId: "bot",
        controlSessionId: "lease",
        controlExpiresAt: new Date(Date.now() + 5 * MINUTE).toISOString(),
      }),
    screenUrl() {
      const controlSessionId = status.controlSessionId ?? null;
      const mode = controlSessionId ? "control" : "view";
      const url = `https://a.test/novnc/session/${mode}/${Date.now() + 60 * MINUTE}.key/page`;
      return json({ url, connection: { botId: "bot", mode, controlSessionId } });
    },
  };
  const sent = answerRequests(({ path }) => {
    const name = path.split("/").at(-1) ?? "";
    return (odd[name] ?? usual[name])?.() ?? json(status);
  });
  const computer = createBotComputer("bot");
  const leave = computer.start();
  onTestFinished(leave);
  await pass();

  /** The requests since the last look, counted by name. */
  function requests() {
    const counts: Record<string, number> = {};
    for (const { path } of sent.splice(0)) {
      const name = path.split("/").at(-1) ?? "";
      counts[name] = (counts[name] ?? 0) + 1;
    }
    return counts;
  }
  function connect() {
    computer.pageEvents.onLoadStart();
    const id = screenConnectionId(computer.read().loadedUrl) ?? "";
    computer.pageEvents.onScreenState("connected", { id, mode: "control" });
  }
  async function takeControl() {
    void computer.openComputer({ takeControl: true });
    await pass();
    connect();
  }
  return { ...computer, server: status, odd, sent, leave, requests, connect, takeControl };
}
type Answers = Record<string, (() => Response | Promise<Response>) | undefined>;

test("a visit boots a stopped computer once, and leaves one asleep", async () => {
  const stopped = await visit("stopped");
  expect(stopped.read().status?.state).toBe("running");
  stopped.server.state = "stopped";
  await pass(10_000);
  expect(stopped.requests()["boot"]).toBe(1);
  stopped.leave();

  const asleep = await visit("suspended");
  expect(asleep.requests()["boot"]).toBeUndefined();
  await asleep.takeControl();
  expect(asleep.read().isInteractive).toBe(true);
});

test("poll and heartbeat keep their pace, rest unseen, and end with the session", async () => {
  const { requests, setVisibility } = await visit();
  expect(requests()["heartbeat"]).toBe(1);
  await pass(MINUTE);
  expect(requests()).toEqual({ status: 30, heartbeat: 1 });

  setVisibility({ isForeground: true, isFocused: false });
  await pass(MINUTE);
  expect(requests()).toEqual({ heartbeat: 1 });
  setVisibility({ isForeground: false, isFocused: true });
  await pass(MINUTE);
  expect(requests()).toEqual({});
  setVisibility({ isForeground: true, isFocused: true });
  await pass();
  expect(requests()).toEqual({ status: 1, screenUrl: 1, heartbeat: 1 });

  await clearSessionToken();
  await pass(2 * MINUTE);
  expect(requests()).toEqual({});
});

test("a 503 keeps poll and heartbeat going, a 403 ends them", async () => {
  const { requests, odd } = await visit();
  requests();
  odd["status"] = odd["heartbeat"] = refusal(503);
  await pass(2 * MINUTE);
  expect(requests()).toEqual({ status: 60, heartbeat: 2 });
  odd["status"] = odd["heartbeat"] = refusal(403);
  await pass(3 * MINUTE);
  expect(requests()).toEqual({ status: 1, heartbeat: 1 });
});

test("no poll runs during a boot, and one that times out leaves no error", async () => {
  const { requests, read } = await visit("stopped", { boot: noAnswer });
  requests();
  await pass(2 * MINUTE - 1);
  expect([requests(), read().bootsShown]).toEqual([{}, 1]);
  await pass(2001);
  expect(requests()).toEqual({ status: 1 });
  expect(read()).toMatchObject({ bootsShown: 0, error: null, hasBootFailed: false });
});

test("a status that was asked for before an action is dropped", async () => {
  const { odd, read, takeControl } = await visit();
  const late = Promise.withResolvers<Response>();
  odd["status"] = () => late.promise;
  await pass(2000);
  odd["status"] = undefined;
  await takeControl();
  late.resolve(json({ botId: "bot", state: "stopped" }));
  await pass();
  expect(read().isInteractive).toBe(true);
});

test("an address is renewed ten minutes before its end, and a null one is asked for again", async () => {
  const { requests, odd, read } = await visit("running", { screenUrl: () => json({ url: null }) });
  await pass(5000);
  odd["screenUrl"] = undefined;
  await pass(2000);
  expect(read().url).not.toBeNull();
  requests();
  await pass(49 * MINUTE);
  expect(requests()["screenUrl"]).toBeUndefined();
  await pass(2 * MINUTE);
  expect(requests()["screenUrl"]).toBe(1);
});

test("a refused takeover says why and opens nothing; an unreadable screen opens with its error", async () => {
  const { odd, read, takeControl, openComputer } = await visit();
  odd["takeover"] = refusal(409);
  await takeControl();
  expect(read()).toMatchObject({ error: "Not now.", hasBootFailed: false, isWindowOpen: false });

  odd["screenUrl"] = refusal(403);
  await openComputer({});
  expect(read()).toMatchObject({ isWindowOpen: true, screenError: expect.any(String) });
});

test("an address that can't be loaded says so until a better one comes", async () => {
  const url = "http://screens.example.com/";
  const { odd, read } = await visit("running", { screenUrl: () => json({ url }) });
  expect(read().screenError).toEqual(expect.any(String));
  odd["screenUrl"] = undefined;
  await pass(2000);
  expect(read()).toMatchObject({ screenError: null, url: expect.stringContaining("a.test") });
});

test("keys stop when the lease runs out, and go on when it turns out to be extended", async () => {
  const { odd, read, server, takeControl } = await visit();
  await takeControl();
  odd["status"] = refusal(503);
  await pass(5 * MINUTE - 1);
  expect(read().isInteractive).toBe(true);
  await pass(1);
  expect(read().isInteractive).toBe(false);

  odd["status"] = undefined;
  server.controlExpiresAt = new Date(10 * MINUTE).toISOString();
  await pass(2000);
  expect(read().isInteractive).toBe(true);
});

test("a lost page is reloaded once it answers again, but not twice in a row", async () => {
  const { odd, read, pageEvents, takeControl, connect } = await visit();
  await takeControl();
  const { keyboardSession } = read();
  odd["page"] = refusal(503);
  pageEvents.onScreenState("disconnected");
  await pass(3500);
  expect(read()).toMatchObject({ reloads: 0, screenError: null, isInteractive: false });
  odd["page"] = undefined;
  await pass(1000);
  connect();
  expect(read()).toMatchObject({ reloads: 1, isInteractive: true });
  expect(read().keyboardSession).toBeGreaterThan(keyboardSession);

  pageEvents.onScreenState("disconnected");
  expect(read().screenError).toBe("The screen connection closed.");
});

test("another mode first gives up control, and then boots the new computer", async () => {
  const { server, odd, sent, takeControl, setComputerMode } = await visit();
  server.takeoverRequested = true;
  await takeControl();
  odd["setComputer"] = () => json(Object.assign(server, { mode: "dedicated", state: "stopped" }));
  sent.splice(0);
  await setComputerMode("dedicated");
  await pass();
  expect(sent.filter(({ path }) => !/status|screenUrl|heartbeat/.test(path))).toMatchObject([
    { path: "/rpc/computer/release", body: { json: { reason: "skipped" } } },
    { path: "/rpc/bots/setComputer" },
    { path: "/rpc/computer/boot" },
  ]);
});

test("after a release the preview waits for an address that is still good", async () => {
  const { takeControl, releaseComputer, read, server, odd } = await visit();
  await takeControl();
  odd["release"] = () => {
    server.controlSessionId = null;
    server.controlHolder = "none";
    return json({});
  };
  odd["status"] = noAnswer;
  void releaseComputer();
  await pass();
  expect(read()).toMatchObject({ isWindowOpen: false, url: null });
  delete odd["status"];
  await pass(30_000);
  expect(read().url).toContain("/session/view/");
});

test("a refused release says so, and leaves the desktop as it is", async () => {
  const { takeControl, releaseComputer, connect, read, odd } = await visit();
  await takeControl();
  connect();
  odd["release"] = refusal(409);
  await releaseComputer();
  expect(read()).toMatchObject({ isWindowOpen: true, isInteractive: true, screenError: null });
  expect(read().error).toEqual(expect.any(String));
  delete odd["release"];
  await releaseComputer();
  expect(read()).toMatchObject({ isWindowOpen: false, error: null });
});

test("three presses of Take control are one takeover, which shows while it lasts", async () => {
  const { odd, read, requests, takeControl, openComputer } = await visit();
  const answer = Promise.withResolvers<Response>();
  odd["takeover"] = () => answer.promise;
  requests();
  await takeControl();
  await openComputer({ takeControl: true });
  await openComputer({ takeControl: true });
  expect(read()).toMatchObject({ isTakingControl: true, isWindowOpen: false });
  answer.resolve(json({}));
  await pass();
  expect(requests()["takeover"]).toBe(1);
  expect(read()).toMatchObject({ isTakingControl: false, isWindowOpen: true });
});

test("nobody takes control of a computer that is being switched for another", async () => {
  const { odd, read, requests, takeControl, setComputerMode } = await visit();
  odd["setComputer"] = noAnswer;
  void setComputerMode("dedicated");
  await pass();
  await takeControl();
  expect(requests()).not.toHaveProperty("takeover");
  expect(read().isTakingControl).toBe(false);
});

test("an error of loading goes when the computer answers after all", async () => {
  const { odd, read } = await visit("running", { status: refusal(503) });
  expect(read().error).toBe("Could not reach the server");
  delete odd["status"];
  await pass(4000);
  expect(read()).toMatchObject({ error: null, status: { state: "running" } });
});

test("an error of a lost connection goes when the server answers again", async () => {
  const { odd, read, takeControl } = await visit();
  odd["takeover"] = odd["status"] = () => Promise.reject(new TypeError("Failed to fetch"));
  await takeControl();
  expect(read().error).toBe("Could not reach the server");
  delete odd["status"];
  await pass(2000);
  expect(read().error).toBeNull();
});

test("who has left hears that the computer could not be switched", async () => {
  const { odd, leave, setComputerMode } = await visit();
  odd["setComputer"] = refusal(409);
  void setComputerMode("dedicated");
  leave();
  await pass();
  expect(alerts).toMatchObject([{ title: "Could not switch computer", message: "Not now." }]);
});
