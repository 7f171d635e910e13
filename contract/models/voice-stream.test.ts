import { expect, test } from "vitest";
import { VoiceStreamClientEventSchema, VoiceStreamEventSchema } from "./voice-stream.ts";

test.each([
  [{ type: "audio", audio: "AAA" }, false],
  [{ type: "audio", audio: "AAA=" }, true],
  [{ type: "audio", audio: "A".repeat(44_001) }, false],
  [{ type: "audio", audio: "AA-_" }, false],
  [{ type: "audio", audio: "AAAA", captureSeq: 0 }, false],
  [{ type: "authenticate", version: 1, ticket: "t".repeat(32) }, true],
  [{ type: "authenticate", version: 1, ticket: "t".repeat(31) }, false],
])("from the client: %#", (message, accepted) => {
  expect(VoiceStreamClientEventSchema.safeParse(message).success).toBe(accepted);
});

const text = { type: "text", itemId: "i", role: "assistant", text: "Hi", final: false };
test.each([
  [text, true],
  [{ ...text, role: "bot" }, false],
  [{ ...text, text: "a".repeat(20_001) }, false],
  [{ type: "error", message: "a".repeat(201) }, false],
  [{ type: "later" }, false],
])("from the server: %#", (message, accepted) => {
  expect(VoiceStreamEventSchema.safeParse(message).success).toBe(accepted);
});
