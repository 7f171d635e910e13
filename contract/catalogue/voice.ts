/*
 * Declares the calls that connect speech providers, choose voices and models, and prepare text for
 * speaking. `connect` has rules that depend on the provider: an own server needs an address, and
 * any other provider needs a key. Most inputs extend the shared settings scope, which `status` and
 * `credentials` let a caller omit.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { OPENAI_COMPATIBLE_PROVIDER_ID } from "../models/connections.ts";
import { VoiceStreamStartSchema, VoiceStreamTicketSchema } from "../models/voice-stream.ts";
import {
  VoiceCatalogEntrySchema,
  VoiceCredentialSchema,
  VoiceInfoSchema,
  VoiceStatusSchema,
} from "../models/voice.ts";
import { Id, settingsScopeInput } from "../primitives.ts";
import { SPEECH_MODEL_MAX_LENGTH } from "../text-limits.ts";
import { Ok } from "./targets.ts";

/**
 * A missing key becomes "" before the refinements run, so one length test covers both missing and
 * short keys. An own server passes with "", but another provider fails below 8 characters. The
 * address is trimmed just for the test: "  " is refused, yet an accepted address keeps its spaces.
 */
const ConnectInput = settingsScopeInput
  .extend({
    provider: z.string(),
    apiKey: z.string().max(4096).default(""),
    voiceId: z.string().max(120).optional(),
    speechModel: z.string().max(SPEECH_MODEL_MAX_LENGTH).optional(),
    baseUrl: z.string().max(2048).optional(),
    ttsModel: z.string().max(200).optional(),
    sttModel: z.string().max(200).optional(),
  })
  .refine(({ provider, baseUrl }) => !isOwnServer(provider) || Boolean(baseUrl?.trim()), {
    path: ["baseUrl"],
    error: "Enter a server URL.",
  })
  .refine(({ provider, apiKey }) => isOwnServer(provider) || apiKey.length >= 8, {
    path: ["apiKey"],
    error: "Enter an API key.",
  });

/** Such a server may need no key. */
function isOwnServer(provider: string): boolean {
  // The match is exact, and both refinements of `ConnectInput` depend on it.
  return provider === OPENAI_COMPATIBLE_PROVIDER_ID;
}

/**
 * The voice can't be empty here, though `connect` and `prepare` may leave it out.
 */
const SetVoiceInput = settingsScopeInput.extend({
  voiceId: z.string().min(1).max(120),
  provider: z.string().optional(),
});

/**
 * The provider must be named, but the model has no least length, so "" is accepted.
 */
const SetSpeechModelInput = settingsScopeInput.extend({
  provider: z.string().min(1),
  speechModel: z.string().max(SPEECH_MODEL_MAX_LENGTH),
});

const PrepareInput = settingsScopeInput.extend({
  text: z.string().max(20_000),
  voiceId: z.string().max(120).optional(),
  botId: Id.optional(),
});

export const voice = {
  startStream: oc.input(VoiceStreamStartSchema).output(VoiceStreamTicketSchema),
  catalog: oc.output(z.array(VoiceCatalogEntrySchema)),
  status: oc.input(settingsScopeInput.optional()).output(VoiceStatusSchema),
  credentials: oc.input(settingsScopeInput.optional()).output(z.array(VoiceCredentialSchema)),
  connect: oc.input(ConnectInput).output(VoiceCredentialSchema),
  disconnect: oc.input(z.object({ provider: z.string().min(1) })).output(Ok),
  setVoice: oc.input(SetVoiceInput).output(VoiceStatusSchema),
  setSpeechModel: oc.input(SetSpeechModelInput).output(VoiceCredentialSchema),
  voices: oc
    .input(settingsScopeInput.extend({ provider: z.string().optional() }))
    .output(z.array(VoiceInfoSchema)),
  prepare: oc
    .input(PrepareInput)
    .output(z.object({ ready: z.boolean(), utterances: z.array(z.string()) })),
};
