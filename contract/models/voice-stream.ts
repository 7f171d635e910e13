import { z } from "zod";

/** A spoken conversation with a bot, or speech turned into text. */
export const VoiceModeSchema = z.enum(["realtime", "transcription"]);
export type VoiceMode = z.infer<typeof VoiceModeSchema>;

export const VoiceStreamStartSchema = z.object({
  mode: VoiceModeSchema,
  botId: z.string().min(1).max(200),
});
export type VoiceStreamStart = z.infer<typeof VoiceStreamStartSchema>;

export const VoiceStreamTicketSchema = z.object({
  /** Goes into the first message on the stream. */
  ticket: z.string(),
  path: z.literal("/api/voice/stream"),
});
export type VoiceStreamTicket = z.infer<typeof VoiceStreamTicketSchema>;

/**
 * What the client sends, one message a text frame: "authenticate" at once, the rest after the
 * server's "ready".
 */
export const VoiceStreamClientEventSchema = z.discriminatedUnion("type", [
  z.object({
    type: z.literal("authenticate"),
    version: z.literal(1),
    ticket: z.string().min(32).max(128),
  }),
  z.object({
    type: z.literal("audio"),
    /** Asks the server to acknowledge the piece. */
    captureSeq: z.int().min(1).max(1_000_000).optional(),
    audio: z
      .string()
      .min(4)
      .max(44_000)
      .regex(/^[A-Za-z0-9+/]+={0,2}$/),
  }),
  z.object({ type: z.literal("finishInput") }),
  z.object({ type: z.literal("playbackDone"), responseId: z.string().min(1).max(200) }),
  z.object({ type: z.literal("close") }),
]);
export type VoiceStreamClientEvent = z.infer<typeof VoiceStreamClientEventSchema>;

/** What the server sends. */
export const VoiceStreamEventSchema = z.discriminatedUnion("type", [
  z.object({ type: z.literal("ready"), inputAcknowledgements: z.boolean().optional() }),
  z.object({ type: z.literal("inputAck"), captureSeq: z.int().min(1) }),
  z.object({
    type: z.literal("text"),
    /** A later text of the same item replaces the earlier one. */
    itemId: z.string(),
    responseId: z.string().optional(),
    role: z.enum(["user", "assistant"]),
    text: z.string().max(20_000),
    final: z.boolean(),
    textScope: z.literal("sentence").optional(),
  }),
  z.object({
    type: z.literal("audio"),
    responseId: z.string(),
    audio: z.string().max(1_000_000),
  }),
  /** The response was cut off: its sound stops. */
  z.object({ type: z.literal("interrupt"), responseId: z.string() }),
  /** All of the response's sound is sent; the client says when it has played it. */
  z.object({ type: z.literal("responseEnd"), responseId: z.string() }),
  z.object({ type: z.literal("done"), text: z.string().max(20_000).optional() }),
  z.object({ type: z.literal("error"), message: z.string().max(200) }),
]);
export type VoiceStreamEvent = z.infer<typeof VoiceStreamEventSchema>;
