import { expect, onTestFinished, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { claimPlatformAudio, platformAudioBusy } from "#client/audio/audio-owner.ts";
import { clearSessionToken } from "#client/session/session.ts";
import { clearSpace, selectSpace } from "#client/session/space.ts";
import { alerts } from "#tests/alerts.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { device } from "../device.fixture.ts";
import { type DictationRecording, startDictation } from "./dictation.ts";

vi.mock("#platform/media/microphone.ts", () => import("../device.fixture.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const service = serviceForEachTest({ managed: true });

const until = <Value>(find: () => Value) => vi.waitUntil(find, { interval: 5 });

async function dictate(consent = "Allow") {
  await rpc("aiConsent/revoke", { key: "voice:example" });
  const seen: string[] = [];
  const note = (what: string) => void seen.push(what);
  const dictation = startDictation(service.botId, { onStatus: note, onText: note });
  const question = await until(() => alerts.shift());
  expect(device.isMicrophoneOpen).toBe(false);
  question.buttons.find(({ text }) => text === consent)?.onPress?.();
  await until(() => seen.length > 1);

  /** However it ends, nothing of it is left. */
  async function outcome() {
    await until(() => seen.includes("idle"));
    expect([device.isMicrophoneOpen, device.recordingFiles, platformAudioBusy()]).toEqual([
      false,
      0,
      false,
    ]);
    return { seen, told: alerts.map(({ message }) => message) };
  }
  return { dictation, outcome };
}

test("a recording becomes a text", async () => {
  const { dictation, outcome } = await dictate();
  dictation.finish();
  dictation.finish();
  expect(await outcome()).toEqual({
    seen: ["preparing", "recording", "transcribing", "This is what I dictated.", "idle"],
    told: [],
  });
});

test.each([{ lost: true }, { status: 503 }])(
  "a recording whose upload fails once, as %j, still becomes a text",
  async (fault) => {
    await service.fault({ procedure: "voice/transcribe-managed", ...fault });
    const { dictation, outcome } = await dictate();
    dictation.finish();
    const { seen, told } = await outcome();
    expect([seen.at(-2), told]).toEqual(["This is what I dictated.", []]);
  },
);

test("what was said before the microphone went away becomes a text", async () => {
  const { outcome } = await dictate();
  device.unplugMicrophone();
  expect(alerts.map(({ title }) => title)).toEqual(["麦克风已断开"]);
  expect((await outcome()).seen.at(-2)).toBe("This is what I dictated.");
});

test("a press on the open chat in the inbox leaves the recording alone", async () => {
  const { dictation, outcome } = await dictate();
  await selectSpace(service.spaceId);
  dictation.finish();
  expect((await outcome()).seen).toContain("This is what I dictated.");
});

test.each<[string, (dictation: DictationRecording) => unknown]>([
  ["a cancel", ({ close }) => close()],
  ["a cancel during the upload", ({ finish, close }) => [finish(), close()]],
  ["a sign-out", clearSessionToken],
  ["another space", clearSpace],
  ["a claim of the audio", async () => (await claimPlatformAudio({ cancel() {} }))()],
])("%s drops the recording without a word", async (_, end) => {
  const { dictation, outcome } = await dictate();
  await end(dictation);
  const { seen, told } = await outcome();
  expect([seen.includes("This is what I dictated."), told]).toEqual([false, []]);
});

function answerTranscriptions(status: number) {
  const { fetch } = globalThis;
  onTestFinished(() => void vi.unstubAllGlobals());
  vi.stubGlobal("fetch", async (address: string, init: RequestInit) =>
    address.endsWith("/transcribe-managed")
      ? new Response("<html>Sign in to this network</html>", { status })
      : fetch(address, init),
  );
}

test.each<[string, () => unknown]>([
  ["请允许麦克风权限", () => (device.allowsMicrophone = false)],
  ["转写失败", () => service.fault({ procedure: "voice/transcribe-managed", status: 500 })],
  ["转写失败", () => answerTranscriptions(502)],
  ["转写失败", () => answerTranscriptions(200)],
  [
    "Could not reach the server",
    () => service.fault({ procedure: "voice/transcribe-managed", lost: true, times: 2 }),
  ],
])("a failure is told as %s", async (text, cause) => {
  await cause();
  const { dictation, outcome } = await dictate();
  dictation.finish();
  expect((await outcome()).told).toEqual([text]);
});

test("without consent the microphone never opens", async () => {
  const { outcome } = await dictate("Not now");
  expect((await outcome()).seen).toEqual(["preparing", "idle"]);
});
