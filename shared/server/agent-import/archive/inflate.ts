import { Gunzip, Inflate } from "fflate";
import { crc32, viewOf } from "./bytes.ts";
import {
  AgentImportArchiveError,
  type ArchiveLimits,
  exceedsRatio,
  tooLarge,
  unreadable,
} from "./limits.ts";

/** A slice inflates to at most some 17 MB, so a bomb gets no further before a limit is checked. */
const SLICE_BYTES = 16_384;

/** More than the largest gzip header and one stored block take together. */
const MAX_SLICES_WITHOUT_OUTPUT = 12;

const GZIP_TRAILER_BYTES = 8;

/**
 * The time that all inflating of one archive may take; the largest honest one needs seconds. Tiny
 * blocks that each declare huge code tables pass every limit of size, and would take an hour.
 */
export const createTimeBudget = () => ({ leftMs: 30_000 });
type TimeBudget = ReturnType<typeof createTimeBudget>;

function feed(
  input: Uint8Array,
  budget: TimeBudget,
  push: (slice: Uint8Array, isFinal: boolean) => void,
) {
  try {
    let start = 0;
    do {
      if (budget.leftMs < 0) throw tooLarge();
      const end = start + SLICE_BYTES;
      const before = performance.now();
      push(input.subarray(start, end), end >= input.length);
      budget.leftMs -= performance.now() - before;
      start = end;
    } while (start < input.length);
  } catch (error) {
    throw error instanceof AgentImportArchiveError ? error : unreadable();
  }
}

/** Raw Deflate that has to come to exactly `size` bytes, and is stopped as soon as it has more. */
export function inflateExactly(
  compressed: Uint8Array,
  size: number,
  budget: TimeBudget,
): Uint8Array {
  // No compressor doubles its input, and fflate takes quadratic time over bytes after the end.
  if (compressed.length > 2 * size + 1024) throw unreadable();
  const data = new Uint8Array(size);
  let filled = 0;
  const inflate = new Inflate((chunk) => {
    if (filled + chunk.length > size) throw unreadable();
    data.set(chunk, filled);
    filled += chunk.length;
  });
  feed(compressed, budget, (slice, isFinal) => inflate.push(slice, isFinal));
  if (filled !== size) throw unreadable();
  return data;
}

/** Hands over what a gzip stream holds chunk by chunk, and stops at the first limit it passes. */
export function gunzipWithin(
  input: Uint8Array,
  limits: ArchiveLimits,
  take: (chunk: Uint8Array) => void,
) {
  let inflated = 0;
  let members = 0;
  let idleSlices = 0;
  let crc = 0;

  /** fflate skips the checksum, so a damaged backup would be imported with wrong texts. */
  function endMember(end: number) {
    if (++members > limits.entries) throw tooLarge();
    const trailer = end - GZIP_TRAILER_BYTES;
    if (trailer < 0 || viewOf(input).getUint32(trailer, true) !== crc) throw unreadable();
    crc = 0;
  }

  const gunzip = new Gunzip((chunk) => {
    inflated += chunk.length;
    if (inflated > limits.inflatedBytes || exceedsRatio(inflated, input.length, limits)) {
      throw tooLarge();
    }
    if (chunk.length > 0) idleSlices = 0;
    crc = crc32(chunk, crc);
    take(chunk);
  });
  gunzip.onmember = endMember;
  feed(input, createTimeBudget(), (slice, isFinal) => {
    // fflate copies and searches a header that never ends again with each slice.
    if (++idleSlices > MAX_SLICES_WITHOUT_OUTPUT) throw unreadable();
    gunzip.push(slice, isFinal);
  });
  endMember(input.length);
}
