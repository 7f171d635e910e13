/*
 * Turns a voice request, given as an endpoint name and a JSON body, into a status with either JSON
 * or MP3 bytes. An inner function picks the answer from the caller's provider state and a per-user
 * count of clips; the handler that is returned parses the body and writes the result out.
 * Transcripts are fixed sentences, so a recording only has to have the right shape.
 */
import type { ServerResponse } from "node:http";
import { z } from "zod";
import { settingsScopeInput } from "#contract/primitives.ts";
import { parseJsonObject } from "#shared/text/json-object.ts";
import type { Context } from "../context.ts";
import { mpegHumming } from "./humming.ts";
import type { VoiceProviders } from "./providers.ts";

const SpeakSchema = settingsScopeInput.extend({ text: z.string().min(1).max(20_000) });
const RecordingSchema = z.object({ audioBase64: z.base64().min(4), mimeType: z.string() });

/** What the server claims to have heard, in turn, so that a call without recognition ends too. */
const heardInCalls = ["Hello there.", "How is the weather today?", "Okay, goodbye."];
const dictated = "This is what I dictated.";

/** A key with one of these words in it shows the failure. */
const keyFailures = [
  { word: "rejected", status: 401, code: "VOICE_KEY_REJECTED" },
  { word: "empty", status: 402, code: "VOICE_OUT_OF_CREDIT" },
];

/** Answers what lies below /api/voice/. */
export function createVoiceEndpoints(providers: VoiceProviders, managed: boolean) {
  const clipsHeard = new Map<string, number>();

  function answer(endpoint: string, body: unknown, caller: Context): [number, object] {
    const speech = SpeakSchema.safeParse(body).data;
    const isRecording = RecordingSchema.safeParse(body).success;
    // Stands before the provider checks, so it needs neither a connection nor a key. On an
    // unmanaged server the name falls through to the 404.
    if (endpoint === "transcribe-managed" && managed) {
      return isRecording ? [200, { text: dictated }] : [400, { error: "录音为空" }];
    }
    if (endpoint !== "speak" && endpoint !== "transcribe") return [404, { error: "Not found" }];
    if (!providers.status(caller, speech?.scope).ready) {
      return [400, { error: "Connect a voice provider first." }];
    }
    const key = providers.keyInUse(caller, speech?.scope);
    // The first entry that matches wins, so a key with both words gives 401. No key at all matches
    // nothing.
    const failure = keyFailures.find(({ word }) => key?.includes(word));
    if (failure) return [failure.status, { error: "The provider refused.", code: failure.code }];
    if (endpoint === "speak" && speech) return [200, mpegHumming(speech.text)];
    if (endpoint === "speak" || !isRecording) return [400, { error: "" }];
    // The clip is counted after its sentence is chosen: clips 1 to 3 get indexes 0 to 2, and the
    // fourth starts over, as 3 % 3 is 0.
    const count = clipsHeard.get(caller.user.id) ?? 0;
    clipsHeard.set(caller.user.id, count + 1);
    return [200, { text: heardInCalls[count % heardInCalls.length] }];
  }

  return (response: ServerResponse, endpoint: string, json: string, caller: Context) => {
    const [status, body] = answer(endpoint, parseJsonObject(json), caller);
    // Sound has to skip JSON.stringify, which would write a Buffer out as a list of numbers.
    const isSound = body instanceof Buffer;
    response.writeHead(status, { "content-type": isSound ? "audio/mpeg" : "application/json" });
    response.end(isSound ? body : JSON.stringify(body));
  };
}
