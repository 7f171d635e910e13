import { expect, test } from "vitest";
import { MAX_VOICE_AUDIO_BYTES, readVoiceAudio, readVoiceError } from "./voice-responses.ts";

const { signal } = new AbortController();

/** Sends so many bytes, and then nothing more. */
function endless(bytes: number, length: string) {
  const seen = { isCancelled: false };
  const body = new ReadableStream({
    start: (stream) => stream.enqueue(new Uint8Array(bytes)),
    cancel: () => void (seen.isCancelled = true),
  });
  return { seen, response: new Response(body, { headers: { "content-length": length } }) };
}

test.each([
  [1, "20000000"],
  [MAX_VOICE_AUDIO_BYTES + 1, "abc"],
])("%i bytes declared as %j are refused", async (bytes, length) => {
  const { seen, response } = endless(bytes, length);
  await expect(readVoiceAudio(response, signal)).rejects.toThrow("Voice response is too large.");
  expect(seen.isCancelled).toBe(true);
});

test("a clip of exactly the limit is read", async () => {
  const clip = await readVoiceAudio(new Response(new Uint8Array(MAX_VOICE_AUDIO_BYTES)), signal);
  expect(clip.length).toBe(MAX_VOICE_AUDIO_BYTES);
});

test("an abort between two chunks cancels the body", async () => {
  const { seen, response } = endless(1, "");
  await expect(readVoiceAudio(response, AbortSignal.timeout(1))).rejects.toThrow(/timeout/);
  expect(seen.isCancelled).toBe(true);
});

test.each([
  ["null", {}],
  ["<html>", {}],
  ['{"code":"X"}', { code: "X" }],
  ['["X"]', ["X"]],
])("the error body %s", async (body, fields) => {
  expect(await readVoiceError(new Response(body), signal)).toEqual(fields);
});
