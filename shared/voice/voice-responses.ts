import { cancelResponseBody, readBodyBytes, type ReadStep } from "../net/bounded-response.ts";
import { withAbort } from "../net/cancellation.ts";

/** For one voice request, the reading of its reply included. */
export const VOICE_RESPONSE_TIMEOUT_MS = 70_000;
export const MAX_VOICE_AUDIO_BYTES = 16_777_216;
const MAX_VOICE_ERROR_BYTES = 65_536;
const TOO_LARGE = "Voice response is too large.";

interface Limit {
  maxBytes: number;
  tooLargeMessage: string;
}

export async function readBoundedResponseBytes(
  response: Response,
  { maxBytes, tooLargeMessage, read }: Limit & { read: ReadStep },
): Promise<Uint8Array> {
  const tooLarge = () => new Error(tooLargeMessage);
  if (response.body) return readBodyBytes(response.body, maxBytes, tooLarge, read);
  const bytes = new Uint8Array(await read(response.arrayBuffer()));
  if (bytes.byteLength > maxBytes) throw tooLarge();
  return bytes;
}

export async function readResponseWithin(
  response: Response,
  { signal, ...limit }: Limit & { signal: AbortSignal },
): Promise<Uint8Array> {
  const declared = Number(response.headers.get("content-length"));
  if (Number.isFinite(declared) && declared > limit.maxBytes) {
    cancelResponseBody(response);
    throw new Error(limit.tooLargeMessage);
  }
  return readBoundedResponseBytes(response, { ...limit, read: (step) => withAbort(step, signal) });
}

/** A body that is neither a JSON object nor a list gives an empty record. */
export async function readJsonObjectWithin(
  response: Response,
  options: Limit & { signal: AbortSignal },
): Promise<Readonly<Record<string, unknown>>> {
  const text = new TextDecoder().decode(await readResponseWithin(response, options));
  try {
    const value: unknown = JSON.parse(text);
    return isObject(value) ? value : {};
  } catch {
    return {};
  }
}

const isObject = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === "object" && value !== null;

const voiceLimit = (maxBytes: number, signal: AbortSignal) => ({
  maxBytes,
  tooLargeMessage: TOO_LARGE,
  signal,
});

export const readVoiceAudio = (response: Response, signal: AbortSignal) =>
  readResponseWithin(response, voiceLimit(MAX_VOICE_AUDIO_BYTES, signal));

export const readVoiceError = (response: Response, signal: AbortSignal) =>
  readJsonObjectWithin(response, voiceLimit(MAX_VOICE_ERROR_BYTES, signal));
