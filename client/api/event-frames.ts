const LINE_FEED = 10;
const CARRIAGE_RETURN = 13;

/**
 * Cuts a byte stream into the frames of an event stream. An empty line ends a frame and is emitted
 * with it; some servers end their lines with a carriage return and a line feed. Cutting comes before
 * decoding, so no character is ever split.
 */
export function createFrameCutter(limit: number, emit: (frame: Uint8Array) => void) {
  /** What came of the current frame with earlier chunks. It stays for later frames. */
  let buffer = new Uint8Array();
  let filled = 0;
  /** Since the last line feed. The first line of a frame doesn't count. */
  let isLineEmpty = false;

  function append(bytes: Uint8Array) {
    const size = filled + bytes.length;
    if (buffer.length < size) {
      const next = new Uint8Array(Math.min(limit, Math.max(size, buffer.length * 2, 1024)));
      next.set(buffer.subarray(0, filled));
      buffer = next;
    }
    buffer.set(bytes, filled);
    filled = size;
  }

  function finish(bytes: Uint8Array) {
    if (filled === 0) {
      emit(bytes);
      return;
    }
    append(bytes);
    const frame = buffer.subarray(0, filled);
    filled = 0;
    emit(frame);
  }

  return (chunk: Uint8Array): void => {
    let start = 0;
    for (let index = 0; index < chunk.length; index += 1) {
      if (filled + index - start >= limit) {
        throw new RangeError(`Thread SSE frame exceeds ${limit} bytes`);
      }
      const byte = chunk[index];
      if (byte === LINE_FEED && isLineEmpty) {
        finish(chunk.subarray(start, index + 1));
        start = index + 1;
        isLineEmpty = false;
      } else if (byte !== CARRIAGE_RETURN) {
        isLineEmpty = byte === LINE_FEED;
      }
    }
    append(chunk.subarray(start));
  };
}

/** The text of a frame's "data:" lines. */
export function frameData(frame: Uint8Array): string {
  return new TextDecoder()
    .decode(frame)
    .split("\n")
    .filter((line) => line.startsWith("data:"))
    .map((line) => line.slice("data:".length).trim())
    .join("");
}
