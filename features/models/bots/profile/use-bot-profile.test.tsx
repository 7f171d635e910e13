/*
 * Tests how `useBotProfile` keeps its notification switch right while loads and saves overlap,
 * against a test service that is reached through `rpc`. Each test opens the hook, delays or
 * refuses a request, and blurs and focuses the stack to cause another load. In the first three
 * tests the name "Grace" is a marker: once it shows, the later load has landed, so the check of
 * the switch after it can't pass merely because nothing has arrived yet.
 */
import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { alerts } from "#tests/alerts.ts";
import { answerNext } from "#tests/next-answer.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { useInstantSettings } from "../settings/use-instant-settings.ts";
import { useBotProfile } from "./use-bot-profile.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const service = serviceForEachTest();
const quiet = { tell: () => {}, setError: () => {} };
/**
 * Asks the service itself, so that it tells what was stored and not what the hook displays.
 */
const storedNotify = async () => (await rpc("bots/get", { botId: service.botId })).notifyOnFinish;

async function open() {
  const { result } = renderHook(() => useBotProfile(service.botId));
  await waitFor(() => expect(result.current.bot).toBeDefined());
  return result;
}

test("a load during a save shows the new name, but leaves the switch as it was set", async () => {
  const profile = await open();
  await rpc("bots/update", { botId: service.botId, name: "Grace" });
  // Held only after the rename above has gone through, so that the save which waits is that of the
  // switch.
  await service.fault({ procedure: "bots/update", held: true });
  act(() => profile.current.setNotify(false));
  stack.blur();
  stack.focus();
  await waitFor(() => expect(profile.current.bot?.name).toBe("Grace"));
  expect(profile.current.notify).toBe(false);
  await service.release();
  await expect.poll(storedNotify).toBe(false);
});

test("an answer from before a save doesn't turn the switch back", async () => {
  const profile = await open();
  const answer = Promise.withResolvers();
  // Set up before the focus that asks for it. The load then stays open until the test resolves the
  // promise.
  const isAsked = answerNext("bots/get", answer.promise);
  stack.blur();
  stack.focus();
  await isAsked;
  act(() => profile.current.setNotify(false));
  await expect.poll(storedNotify).toBe(false);
  // Spreads the bot that was loaded before the switch was set, so its `notifyOnFinish` is older
  // than the save that has just ended.
  answer.resolve({ ...profile.current.bot, name: "Grace" });
  await waitFor(() => expect(profile.current.bot?.name).toBe("Grace"));
  expect(profile.current.notify).toBe(false);
});

test("a save that ends on another screen leaves alone the one that still runs on this", async () => {
  const profile = await open();
  const bot = profile.current.bot!;
  await rpc("bots/update", { botId: bot.id, name: "Grace" });
  const { result: settings } = renderHook(() => useInstantSettings(bot, quiet));
  const answer = Promise.withResolvers();
  const isAsked = answerNext("bots/update", answer.promise);
  act(() => settings.current.notify.update(false));
  await isAsked;
  await service.fault({ procedure: "bots/update", held: true });
  act(() => profile.current.setNotify(false));
  // Ends the save of the settings hook while that of the profile is still held. If the end of the
  // first counted for both, the next load would turn the switch back on.
  answer.resolve(bot);
  await act(() => settings.current.notify.flush());
  stack.blur();
  stack.focus();
  await waitFor(() => expect(profile.current.bot?.name).toBe("Grace"));
  expect(profile.current.notify).toBe(false);
  await service.release();
  await expect.poll(storedNotify).toBe(false);
});

test("what another open screen still saves is shown already", async () => {
  const profile = await open();
  const bot = profile.current.bot!;
  const { result: settings } = renderHook(() => useInstantSettings(bot, quiet));
  await service.fault({ procedure: "bots/update", held: true });
  act(() => settings.current.notify.update(false));
  stack.blur();
  stack.focus();
  // The service still has the old value, as the save is held, so false can only come from what the
  // other hook is saving.
  await waitFor(() => expect(profile.current.notify).toBe(false));
  await service.release();
  await settings.current.notify.flush();
});

test("a refused switch goes back, and one that was changed elsewhere can be changed again", async () => {
  const profile = await open();
  await service.fault({ procedure: "bots/update", status: 403, message: "Not here" });
  act(() => profile.current.setNotify(false));
  await waitFor(() => expect(profile.current.notify).toBe(true));
  expect(alerts).toMatchObject([{ title: "Could not update notifications", message: "Not here" }]);

  stack.blur();
  await rpc("bots/update", { botId: service.botId, notifyOnFinish: false });
  stack.focus();
  await waitFor(() => expect(profile.current.notify).toBe(false));
  // True is also what the hook held before this load, yet it must be sent, since the service now
  // stores false.
  act(() => profile.current.setNotify(true));
  await expect.poll(storedNotify).toBe(true);
});
