/*
 * Runs the voice settings hook against a test service. `open` mounts the hook and hands back
 * `does`, through which a test performs one action, waits until the hook is no longer busy and
 * gets the state that follows. Outcomes are read from that state, from `rpc` calls that ask the
 * service directly, from the recorded alerts and from the preference kept on the device. Where
 * requests overlap, a fault holds the answer back until the service is released, which fixes the
 * order of events.
 */
import { act, cleanup, renderHook, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { alerts } from "#tests/alerts.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { ACCOUNT_SETTINGS, type SettingsTarget } from "#ui/settings/settings-target.ts";
import { loadDeviceVoiceEnabled, saveDeviceVoiceEnabled } from "../preferences.ts";
import { useVoiceSettings, type VoiceSettingsState } from "./use-voice-settings.ts";

// Vitest lifts these calls above the imports, so the hook shares the very `stack` and `alerts`
// objects that the tests drive and read.
vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));
vi.mock("#platform/media/audio-player.ts", () => import("../device.fixture.ts"));

const service = serviceForEachTest();
// The mocks go first: a `secureStore.write` that still rejected would meet the reset of the
// preference, which has to reach the next test as false.
afterEach(async () => {
  vi.restoreAllMocks();
  await saveDeviceVoiceEnabled(false);
});

const apiKey = "a good key";

async function open(target: SettingsTarget = ACCOUNT_SETTINGS) {
  const { result } = renderHook(() => useVoiceSettings(target));
  await waitFor(() => expect(result.current.load.data).toBeDefined());
  async function does(action: (settings: VoiceSettingsState) => void) {
    act(() => action(result.current));
    await waitFor(() => expect(result.current.action.isBusy).toBe(false));
    // Read again after the wait, since fields taken from an earlier result belong to an older
    // render.
    return result.current;
  }
  return does;
}

test("a key of eight characters connects, is forgotten, and brings the voices", async () => {
  const does = await open();
  // Nine characters as typed, but seven without the spaces around them, so the length is judged on
  // the trimmed key.
  expect((await does(({ edit }) => edit({ apiKey: " 1234567 " }))).canConnect).toBe(false);
  await does(({ edit }) => edit({ apiKey: "12345678" }));
  const { fields, voices } = await does(({ connect }) => connect());
  expect([fields.apiKey, voices.length]).toEqual(["", 3]);
  await does(({ chooseVoice }) => chooseVoice("bass"));
  expect(await rpc("voice/status")).toMatchObject({ ready: true, voiceId: "bass" });
  expect((await does(({ disconnect }) => disconnect("example-voice"))).voices).toEqual([]);
});

test("what was typed outlasts a return to the screen, but not another provider", async () => {
  const does = await open();
  await does(({ selectProvider }) => selectProvider("openai-compatible"));
  await does(({ edit }) => edit({ baseUrl: "http://10.0.0.2", apiKey }));
  stack.blur();
  stack.focus();
  // An action that does nothing serves to read the settled state.
  expect((await does(() => {})).fields.baseUrl).toBe("http://10.0.0.2");
  const { fields } = await does(({ selectProvider }) => selectProvider("fish-audio"));
  expect([fields.baseUrl, fields.apiKey]).toEqual(["", ""]);
});

test("a provider that can't be chosen leaves the former one and the device's voice", async () => {
  // The provider connected last is the one in use, hence "example-voice" is the former one below.
  for (const provider of ["fish-audio", "example-voice"])
    await rpc("voice/connect", { provider, apiKey });
  await saveDeviceVoiceEnabled(true);
  const does = await open();
  // Fails one request only: the same choice goes through at the second attempt, and only then is
  // the device's voice switched off.
  await service.fault({ procedure: "voice/setVoice", status: 500 });
  const { entry, action } = await does(({ selectProvider }) => selectProvider("fish-audio"));
  expect([entry?.id, action.error, await loadDeviceVoiceEnabled()]).toEqual([
    "example-voice",
    expect.any(String),
    true,
  ]);
  const { status } = await does(({ selectProvider }) => selectProvider("fish-audio"));
  expect([status?.provider, await loadDeviceVoiceEnabled()]).toEqual(["fish-audio", false]);
});

test("a preference that the device can't store holds as long as the app runs, and says so", async () => {
  const does = await open();
  vi.spyOn(secureStore, "write").mockRejectedValue(new Error("locked"));
  const { deviceVoice } = await does(({ toggleDeviceVoice }) => toggleDeviceVoice());
  // The write was rejected, so the true that is loaded here can't come from the store; it is held
  // in memory.
  expect([deviceVoice.isOn, await loadDeviceVoiceEnabled()]).toEqual([true, true]);
  expect(alerts).toMatchObject([{ title: "Could not save that preference" }]);
});

test("a key that was refused after its person had left waits with its provider", async () => {
  const does = await open();
  await does(({ selectProvider }) => selectProvider("fish-audio"));
  await does(({ edit }) => edit({ apiKey }));
  await service.fault({ procedure: "voice/connect", held: true, status: 403 });
  // Not awaited, because `does` waits for the end of a request that stays held until the release
  // below. The hook must be unmounted in between, so that the refusal arrives with nobody on the
  // screen.
  act(() => void does(({ connect }) => connect()));
  cleanup();
  await service.release();
  await waitFor(() => expect(alerts).toMatchObject([{ title: "Could not connect" }]));
  const { entry, fields } = await (await open())(() => {});
  expect([entry?.id, fields.apiKey]).toEqual(["fish-audio", apiKey]);
});

test("a speech model that is being stored keeps nobody from pressing or typing on", async () => {
  await rpc("voice/connect", { provider: "fish-audio", apiKey });
  const does = await open();
  await service.fault({ procedure: "voice/setSpeechModel", held: true });
  await does(({ edit }) => edit({ speechModel: "s1" }));
  // The answer is still held here, so storing a speech model must not count as a busy action.
  // `void` drops the promise, which keeps `act` synchronous.
  expect((await does((settings) => void settings.saveSpeechModel())).action.isBusy).toBe(false);
  await does(({ edit }) => edit({ speechModel: "s2" }));
  await does((settings) => void settings.saveSpeechModel());
  // Awaited only after a voice is chosen, so that this choice overlaps the two saves. Neither the
  // late answer for "s1" nor the one for the voice may overwrite "s2" or "bass".
  const released = service.release();
  await does(({ chooseVoice }) => chooseVoice("bass"));
  await released;
  const { fields, connection } = await does(() => {});
  expect(fields).toMatchObject({ speechModel: "s2", voiceId: "bass" });
  expect(connection).toMatchObject({ speechModel: "s2", voiceId: "bass" });
});

test("a speech model is stored too when the field still has the focus as its person leaves", async () => {
  await rpc("voice/connect", { provider: "fish-audio", apiKey });
  await (
    await open()
  )(({ edit }) => edit({ speechModel: "s1" }));
  // Nothing has called `saveSpeechModel`, so the unmount itself has to store the field. It can't
  // be awaited, hence the polling.
  cleanup();
  await waitFor(async () =>
    expect(await rpc("voice/credentials")).toMatchObject([{ speechModel: "s1" }]),
  );
});

test("a space has connections and a speech model of its own", async () => {
  await rpc("voice/connect", { provider: "fish-audio", apiKey, scope: "space" });
  const does = await open({ scope: "space", spaceId: service.spaceId });
  await does(({ edit }) => edit({ speechModel: " s1 " }));
  await does(({ saveSpeechModel }) => void saveSpeechModel());
  // `does` returns before the model is stored, as saving doesn't make the hook busy; the trimmed
  // "s1" has to be polled for.
  await waitFor(async () => {
    const { fields, connection } = await does(() => {});
    expect([fields.speechModel, connection?.speechModel]).toEqual(["s1", "s1"]);
  });
  expect(await rpc("voice/credentials", { scope: "account" })).toEqual([]);
});
