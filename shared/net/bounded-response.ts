import { withAbort } from "./cancellation.ts";

export class ResponseBodyTooLargeError extends Error {
  constructor(limit: number) {
    super(`Response body exceeds ${limit} bytes`);
    this.name = "ResponseBodyTooLargeError";
  }
}

/** Fails with a SyntaxError for a body that is empty or no JSON. */
export const readBoundedJsonResponse = async (
  ...request: Parameters<typeof readBoundedText>
): Promise<unknown> => JSON.parse(await readBoundedText(...request));

export async function readBoundedText(
  response: Response,
  limit: number,
  signal?: AbortSignal,
): Promise<string> {
  if (!Number.isSafeInteger(limit) || limit <= 0) {
    throw new Error("Response body limit must be a positive integer");
  }
  if (Number(response.headers.get("content-length") ?? 0) > limit) {
    cancelResponseBody(response);
    throw new ResponseBodyTooLargeError(limit);
  }
  const tooLarge = () => new ResponseBodyTooLargeError(limit);
  const read: ReadStep = (step) => (signal ? withAbort(step, signal, "Request aborted") : step);
  const { body } = response;
  const bytes = body ? await readBodyBytes(body, limit, tooLarge, read) : new Uint8Array();
  return new TextDecoder().decode(bytes);
}

/** Wraps each wait for the network, and so can abort it. */
export type ReadStep = <Step>(step: Promise<Step>) => Promise<Step>;

/** Never holds more than `limit` bytes. The body is cancelled on any failure. */
export async function readBodyBytes(
  body: ReadableStream<Uint8Array>,
  limit: number,
  tooLarge: () => Error,
  read: ReadStep,
): Promise<Uint8Array> {
  const reader = body.getReader();
  const chunks: Uint8Array[] = [];
  let size = 0;
  try {
    while (true) {
      const { done, value } = await read(reader.read().catch(failBrokenOff));
      if (done) return join(chunks, size);
      size += value.byteLength;
      if (size > limit) throw tooLarge();
      if (value.byteLength > 0) chunks.push(value);
    }
  } catch (error) {
    reader.cancel().catch(() => {});
    throw error;
  } finally {
    releaseReader(reader);
  }
}

/** Each platform has its own words for a connection that breaks off. These are known everywhere. */
function failBrokenOff(cause: unknown): never {
  throw new TypeError("Network request failed", { cause });
}

function join(chunks: readonly Uint8Array[], size: number) {
  const bytes = new Uint8Array(size);
  let end = 0;
  for (const chunk of chunks) {
    bytes.set(chunk, end);
    end += chunk.byteLength;
  }
  return bytes;
}

/** Some platforms throw while a read is pending. */
export function releaseReader(reader: ReadableStreamDefaultReader<Uint8Array>): void {
  try {
    reader.releaseLock();
  } catch {
    // The reader is no longer used either way.
  }
}

export function cancelResponseBody(response: Response): void {
  try {
    response.body?.cancel().catch(() => {});
  } catch {
    // A body that is locked or broken needs no cancelling.
  }
}
