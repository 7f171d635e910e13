/*
 * Runs the reader against a test service and a fake device, once with the device's voice and once
 * with a hosted one. The fixture stands in for the players and the speech engine, and a test ends
 * a clip or an utterance by calling `finish` on it. What the person would see is read from the
 * playback store. The reader's state is shared by the whole module, so tests wait for their
 * reading to end or stop it.
 */
import { afterEach, describe, expect, onTestFinished, test, vi } from "vitest";
import { SPACE_HEADER } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { claimPlatformAudio } from "#client/audio/audio-owner.ts";
import { clearSessionToken } from "#client/session/session.ts";
import { selectSpace } from "#client/session/space.ts";
import { files } from "#platform/device/files.ts";
import { deviceLocale } from "#platform/device/locale.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { device, playing } from "../device.fixture.ts";
import { saveDeviceVoiceEnabled } from "../preferences.ts";
import { getVoicePlaybackState, subscribeVoicePlayback } from "./playback-store.ts";
import {
  pauseVoicePlayback,
  resumeVoicePlayback,
  speakQueue,
  speakText,
  stopVoicePlayback,
} from "./reader.ts";

// Both platform modules are replaced by the same fixture, so `device` sees hosted players as well
// as spoken utterances.
vi.mock("#platform/media/audio-player.ts", () => import("../device.fixture.ts"));
vi.mock("#platform/media/device-speech.ts", () => import("../device.fixture.ts"));

const service = serviceForEachTest();
afterEach(async () => {
  // Comes before the wait below, which should not have to run on a fake clock left by a test.
  vi.useRealTimers();
  await saveDeviceVoiceEnabled(false);
});

const status = () => getVoicePlaybackState().status;
/**
 * Tries again until `find` gives something truthy, so it can wait for a player that doesn't exist
 * yet and then return it.
 */
const until = <Value>(find: () => Value) => vi.waitUntil(find, { interval: 5 });
const twoSentences = "This is the first one. This is the second.";
const spaceId = null;

describe("the device's voice", () => {
  test("reads a queue without a gap in which the bar would go", async () => {
    await saveDeviceVoiceEnabled(true);
    const seen: string[] = [];
    // A state without a message is noted by its status, so a gap between the two items would show
    // up as an extra "idle".
    const unsubscribe = subscribeVoicePlayback(() =>
      seen.push(getVoicePlaybackState().messageId ?? status()),
    );
    const reading = speakQueue([
      { text: "**One**", spaceId, messageId: "1" },
      { text: "これです。\n```\nconst two = one + one;\n```", spaceId, messageId: "2" },
    ]);
    // The second utterance appears after the first has finished, hence the wait inside the loop.
    for (const index of [0, 1]) (await until(() => device.spoken[index])).finish();
    expect(await reading).toBe(true);
    expect(device.spoken).toMatchObject([{ text: "One" }, { language: "ja-JP" }]);
    expect(seen).toEqual(["1", "2", "idle"]);
    unsubscribe();
  });

  // The last column is the language handed to the speech engine. It is undefined for English text
  // on a Korean device, and also for the de-AT and zh-HK rows, although their text suits the
  // device.
  test.each([
    ["ko-KR", "안녕하세요", "ko-KR"],
    ["ko-KR", "Write help to see what I can do.", undefined],
    ["pt-BR", "Bom dia!", "pt-BR"],
    ["de-AT", "Guten Tag!", undefined],
    ["zh-HK", "早晨", undefined],
  ])("on a device in %s reads %s in the language %s", async (tag, text, language) => {
    await saveDeviceVoiceEnabled(true);
    const languages = vi.spyOn(deviceLocale, "languages").mockReturnValue([tag]);
    onTestFinished(() => languages.mockRestore());
    void speakText(text, { spaceId, botId: "ada" });
    const spoken = await until(() => device.spoken[0]);
    expect(spoken).toMatchObject({ text, language });
    stopVoicePlayback();
  });

  test.each([
    ["Stop", async () => stopVoicePlayback()],
    ["a sign-out", clearSessionToken],
  ])("falls silent at %s", async (_, stop) => {
    await saveDeviceVoiceEnabled(true);
    const reading = speakText(twoSentences, { spaceId });
    await until(() => device.isSpeaking);
    await stop();
    // The reading gives false, since a device's voice that was stopped doesn't count as read. The
    // single utterance below shows that the second sentence was not begun.
    expect([status(), device.isSpeaking, await reading]).toEqual(["idle", false, false]);
    expect(device.spoken).toHaveLength(1);
  });
});

const connect = (apiKey = "a good key") =>
  rpc("voice/connect", { provider: "example-voice", apiKey });

describe("a hosted voice", () => {
  test("is missing until a provider is connected", async () => {
    // The queue gives false as well, because its first item could not be read and nobody stopped
    // it.
    expect([
      await speakText("Hello", { spaceId }),
      await speakQueue([{ text: "Hello", spaceId }]),
    ]).toEqual([false, false]);
    expect(status()).toBe("idle");
  });

  test("speaks a queue to its end in the space that it is from", async () => {
    await connect();
    const spaces = vi.spyOn(globalThis, "fetch");
    onTestFinished(() => spaces.mockRestore());
    const item = { text: "Hello", spaceId: service.spaceId };
    const reading = speakQueue([item, item]);
    const first = await until(() => playing()[0]);
    await selectSpace((await rpc("spaces/create", { name: "Work" })).id);
    // Drops the requests made so far, so that those counted below were made after the other space
    // was selected.
    spaces.mockClear();
    first.finish();
    (await until(() => playing().find((player) => player !== first))).finish();
    expect(await reading).toBe(true);
    // The second item is prepared and rendered after the switch, and its requests must still carry
    // the space of the item.
    const seen = spaces.mock.calls.map(([, init]) => new Headers(init?.headers).get(SPACE_HEADER));
    expect(new Set(seen)).toEqual(new Set([service.spaceId]));
  });

  test("holds the next clip back during a pause", async () => {
    await connect();
    const reading = speakText(twoSentences, { spaceId });
    const first = await until(() => playing()[0]);
    first.finish();
    // Follows `finish` without a wait, so the pause falls between the clips, when there is no
    // player to pause. The session has to remember it.
    pauseVoicePlayback();
    // Searches all players and not the playing ones, because the second is made but must not
    // start.
    const second = await until(() => [...device.players].find((player) => player !== first));
    expect([status(), second.isPlaying]).toEqual(["paused", false]);
    resumeVoicePlayback();
    expect(second.isPlaying).toBe(true);
    second.finish();
    expect([await reading, status(), device.players.size]).toEqual([true, "idle", 0]);
  });

  test("has released its player and file before a claim of the audio is granted", async () => {
    await connect();
    const written = vi.spyOn(files, "writeBase64");
    const reading = speakText(twoSentences, { spaceId });
    await until(() => playing()[0]);
    // The claim runs the reader's stopper, which waits for the clips to settle. Player and file
    // are therefore checked right after it, with no further wait.
    const release = await claimPlatformAudio({ cancel() {} });
    expect([device.players.size, files.exists(written.mock.calls[0]![0])]).toEqual([0, false]);
    release();
    // A hosted reading that had begun counts as read even when it is stopped.
    expect(await reading).toBe(true);
  });

  test("is replaced without a word while the server still prepares", async () => {
    await connect();
    const [text, queue] = [speakText("One", { spaceId }), speakQueue([{ text: "Two", spaceId }])];
    void speakText("Three", { spaceId, messageId: "3" });
    // Both earlier readings were aborted: `speakText` then gives false and `speakQueue` true. The
    // message is still "3" because an aborted reading leaves the store alone when it ends.
    expect([await text, await queue, getVoicePlaybackState().messageId]).toEqual([
      false,
      true,
      "3",
    ]);
  });

  test("gives up a clip that never ends", async () => {
    await connect();
    const reading = speakText("Hello", { spaceId });
    const player = await until(() => playing()[0]);
    // Switched on after the player has appeared, since the steps up to there need real time. The
    // report below then sets the watchdog on the fake clock.
    vi.useFakeTimers();
    player.report({ playing: true, duration: 3.2 });
    // 3.2 s of sound and the margin of 8 s make 11,200 ms, the very moment at which the watchdog
    // fires.
    vi.advanceTimersByTime(11_200);
    await expect(reading).rejects.toThrow("Could not play that clip.");
    expect([status(), device.players.size]).toEqual(["idle", 0]);
  });

  test("says in people's words that a clip is broken", async () => {
    await connect();
    const reading = speakText("Hello", { spaceId });
    // The player's own text must not reach the person; it is kept as the cause of the error.
    (await until(() => playing()[0])).report({ error: "Playback error (code 4)" });
    await expect(reading).rejects.toThrow("Could not play that clip.");
  });

  test.each([
    ["a rejected key", "Your voice provider key was rejected."],
    ["an empty account", "Your voice provider is out of credit."],
  ])("says what is wrong with %s", async (key, text) => {
    // Connecting succeeds with either key. The refusal comes when speech is asked for.
    await connect(key);
    await expect(speakText("Hello", { spaceId })).rejects.toThrow(text);
    expect(status()).toBe("idle");
  });
});
