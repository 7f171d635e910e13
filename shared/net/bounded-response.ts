import { withAbort } from "./cancellation.ts";

export class ResponseBodyTooLargeError extends Error {
  constructor(limit: number) {
    super(`Response body exceeds ${limit} bytes`);
    this.name = "ResponseBodyTooLargeError";
  }
}

/** Fails with a SyntaxError for a body that is empty or no JSON. */
export async function readBoundedJsonResponse(
  response: Response,
  limit: number,
  signal?: AbortSignal,
): Promise<unknown> {
  if (!Number.isSafeInteger(limit) || limit <= 0) {
    throw new Error("Response body limit must be a positive integer");
  }
  if (Number(response.headers.get("content-length") ?? 0) > limit) {
    cancelResponseBody(response);
    throw new ResponseBodyTooLargeError(limit);
  }
  const bytes = response.body ? await readAll(response.body, limit, signal) : new Uint8Array();
  return JSON.parse(new TextDecoder().decode(bytes));
}

async function readAll(body: ReadableStream<Uint8Array>, limit: number, signal?: AbortSignal) {
  const reader = body.getReader();
  const chunks: Uint8Array[] = [];
  let size = 0;
  try {
    while (true) {
      const read = reader.read().catch(failBrokenOff);
      const { done, value } = await (signal ? withAbort(read, signal, "Request aborted") : read);
      if (done) return join(chunks, size);
      size += value.byteLength;
      if (size > limit) throw new ResponseBodyTooLargeError(limit);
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
