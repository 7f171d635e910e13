import { expect, onTestFinished, test, vi } from "vitest";
import { claimPlatformAudio } from "#client/audio/audio-owner.ts";
import { setCallOpen } from "#client/audio/open-call.ts";
import { clipTime, createAttachmentAudioPlayer } from "./audio-player.ts";

const speaker = vi.hoisted(() => ({ heard: new Array<string>(), report: (_status: object) => {} }));

vi.mock("#platform/media/audio-player.ts", () => ({
  newAudioPlayer: () => ({
    get playing() {
      return speaker.heard.at(-1) === "play";
    },
    play: () => speaker.heard.push("play"),
    pause: () => speaker.heard.push("pause"),
    seekTo: async () => speaker.heard.push("rewind"),
    release: () => speaker.heard.push("release"),
    addListener(_name: string, listener: (status: object) => void) {
      speaker.report = listener;
      return { remove() {} };
    },
  }),
}));

function open(load = async () => "clip") {
  speaker.heard = [];
  const shown = { playing: false, error: false };
  const clip = createAttachmentAudioPlayer(load, (state) => Object.assign(shown, state));
  onTestFinished(clip.dispose);
  return { ...clip, shown };
}

test("a clip plays, pauses, and after its end begins again", async () => {
  const { toggle, shown } = open();
  for (let press = 0; press < 3; press++) await toggle();
  speaker.report({ playing: false, didJustFinish: false });
  expect(shown.playing).toBe(true);
  speaker.report({ playing: true, didJustFinish: true });
  expect(shown.playing).toBe(false);
  await toggle();
  expect(speaker.heard).toEqual(["play", "pause", "play", "rewind", "play"]);
});

async function handsFreeCall() {
  setCallOpen(true);
  return () => setCallOpen(false);
}

test.each([
  ["realtime", () => claimPlatformAudio({ cancel() {} })],
  ["hands-free", handsFreeCall],
])("a %s call stops a clip, and none starts during it", async (_, call) => {
  const { toggle, shown } = open();
  await toggle();
  const endCall = await call();
  await toggle();
  endCall();
  expect([speaker.heard, shown.playing]).toEqual([["play", "release"], false]);
});

test.each(["a call", "its row"])("a clip that loads after the end of %s is silent", async (end) => {
  const download = Promise.withResolvers<string>();
  const { toggle, dispose } = open(() => download.promise);
  const toggling = toggle();
  if (end === "its row") dispose();
  else (await claimPlatformAudio({ cancel() {} }))();
  download.resolve("clip");
  await toggling;
  expect(speaker.heard).toEqual([]);
});

test("a failure shows, and the next press tries again", async () => {
  const { toggle, shown } = open(vi.fn(async () => "clip").mockRejectedValueOnce(new Error("cut")));
  await toggle();
  expect(shown).toMatchObject({ error: true, playing: false });
  await toggle();
  expect(shown).toMatchObject({ error: false, playing: true });
  speaker.report({ error: "no such codec" });
  expect(shown).toMatchObject({ error: true, playing: false });
});

test("times", () => {
  expect([75.9, NaN, -1, Infinity].map(clipTime)).toEqual(["1:15", "0:00", "0:00", "0:00"]);
});
