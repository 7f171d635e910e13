import { beforeEach, expect, test, vi } from "vitest";
import { files } from "#platform/device/files.ts";
import { deviceLocale } from "#platform/device/locale.ts";
import { device } from "../device.fixture.ts";
import {
  deviceVoices,
  pickUnusedVoice,
  setVoiceForBot,
  voiceForBot,
  voiceLabel,
} from "./device-voices.ts";

vi.mock("#platform/media/device-speech.ts", () => import("../device.fixture.ts"));

const voice = (language: string, code: string, more = {}) => ({
  identifier: `${language.toLowerCase()}-x-${code}-local`,
  language,
  ...more,
});

beforeEach(() => {
  files.writeText("documents/velmorix-bot-voices.json", "{cut in ha");
  vi.spyOn(deviceLocale, "languages").mockReturnValue(["en-GB"]);
});

test("only serious offline voices of the device's language are offered", async () => {
  device.voices = [
    voice("en-US", "sfg"),
    voice("en-GB", "abc"),
    voice("de-DE", "deb"),
    voice("en-US", "wsp", { name: "Whisper" }),
    voice("en-US", "far", { requiresNetwork: true }),
    { identifier: "en-us-x-sfg-network", language: "en-US" },
  ];
  expect((await deviceVoices()).map(voiceLabel)).toEqual(["abc (en-GB)", "sfg (en-US)"]);
});

test("bots that ask at once get different voices of the region, the better one first", async () => {
  device.voices = [
    voice("en-US", "a"),
    voice("en-GB", "b"),
    voice("en-GB", "c", { quality: "Enhanced" }),
  ];
  expect(await Promise.all(["one", "two", "one"].map(voiceForBot))).toEqual(
    ["c", "b", "c"].map((code) => `en-gb-x-${code}-local`),
  );
});

test("a chosen voice holds for as long as the device has it", async () => {
  device.voices = [voice("en-AU", "a"), voice("en-US", "b")];
  await setVoiceForBot("one", "en-au-x-a-local");
  expect(await voiceForBot("one")).toBe("en-au-x-a-local");
  device.voices = [voice("en-IN", "c"), voice("en-US", "b")];
  expect(await voiceForBot("one")).toBe("en-us-x-b-local");
});

test.each([
  [[], "e"],
  [["e"], "a"],
  [["a", "b", "c", "d", "e"], "e"],
])("with %j in use, the bot abc gets %s", (used, picked) => {
  expect(pickUnusedVoice(["a", "b", "c", "d", "e"], new Set(used), "abc")).toBe(picked);
});
