/*
 * Lists a zip from its central directory and reads members one at a time on request. The end
 * record, searched for from the back, gives the directory's bounds, and the directory gives each
 * member's sizes, checksum and local header position. A read checks the local header against that
 * entry, cuts out the data, inflates it if needed and compares length and checksum. Reads that
 * inflate draw on one time budget per opened archive.
 */
import { isNestedArchive, safeArchivePath } from "./archive-path.ts";
import { crc32, decodeText, viewOf } from "./bytes.ts";
import { createTimeBudget, inflateExactly } from "./inflate.ts";
import { type ArchiveLimits, exceedsRatio, tooLarge, unreadable } from "./limits.ts";

/**
 * `bytes` counts only the fixed part of a record; names, extra fields and comments of varying
 * length follow it.
 */
const END_RECORD = { signature: 0x06054b50, bytes: 22 };
const DIRECTORY_RECORD = { signature: 0x02014b50, bytes: 46 };
const LOCAL_HEADER = { signature: 0x04034b50, bytes: 30 };
const MAX_COMMENT_BYTES = 65_535;
const STORED = 0;
const DEFLATED = 8;
const REGULAR_FILE = 0x8000;

export interface ZipEntry {
  path: string;
  size: number;
  compressed: number;
  method: number;
  crc: number;
  /** Where its local header lies. */
  local: number;
  /**
   * The undecoded bytes from the directory, kept so that the local header's name can be compared
   * byte for byte.
   */
  rawName: Uint8Array;
}

/** Reads the little-endian fields of the record at `start`. */
function fieldsAt(view: DataView, start: number) {
  return {
    short: (offset: number) => view.getUint16(start + offset, true),
    long: (offset: number) => view.getUint32(start + offset, true),
  };
}

/**
 * Only the archive's comment may follow the end record, which bounds the search. An archive of 100
 * bytes is tried from offset 78 down to 0; one shorter than 22 bytes never enters the loop and is
 * refused.
 */
function findEndRecord(view: DataView): number {
  const last = view.byteLength - END_RECORD.bytes;
  for (let at = last; at >= Math.max(0, last - MAX_COMMENT_BYTES); at--) {
    if (view.getUint32(at, true) === END_RECORD.signature) return at;
  }
  throw unreadable();
}

function findDirectory(view: DataView, limits: ArchiveLimits) {
  const endRecord = findEndRecord(view);
  const { short, long } = fieldsAt(view, endRecord);
  const [count, size, start] = [short(10), long(12), long(16)];
  // A field filled with ones says that the real value stands in a zip64 record, which is not read
  // here.
  const isZip64 = count === 0xffff || size === 0xffffffff || start === 0xffffffff;
  if (isZip64) throw unreadable();
  if (count > limits.entries) throw tooLarge();
  if (start + size > endRecord) throw unreadable();
  return { count, start, end: start + size };
}

/** The regular files. Links, encrypted members and nested archives are passed over. */
function readDirectory(bytes: Uint8Array, directory: ReturnType<typeof findDirectory>): ZipEntry[] {
  const view = viewOf(bytes);
  const entries: ZipEntry[] = [];
  let at = directory.start;
  for (let index = 0; index < directory.count; index++) {
    const { short, long } = fieldsAt(view, at);
    const nameStart = at + DIRECTORY_RECORD.bytes;
    // The bounds come first: only when the fixed part fits into the directory are its fields read.
    if (nameStart > directory.end || long(0) !== DIRECTORY_RECORD.signature) throw unreadable();
    const [nameBytes, extraBytes, commentBytes] = [short(28), short(30), short(32)];
    const local = long(42);
    // Moves on before any `continue` below, so a member that is passed over still leads to the
    // next record.
    at = nameStart + nameBytes + extraBytes + commentBytes;
    if (at > directory.end || local + LOCAL_HEADER.bytes > directory.start) throw unreadable();

    const rawName = bytes.subarray(nameStart, nameStart + nameBytes);
    const path = safeArchivePath(decodeText(rawName));
    const method = short(10);
    const isEncrypted = (short(8) & 1) === 1;
    // The upper half of the external attributes holds a Unix mode, whose top four bits are the
    // file type. A mode of 0x81a4 gives 0x8000, a regular file; a symbolic link gives 0xa000 and
    // is passed over. Zero means that no type was recorded and counts as a file.
    const fileType = (long(38) >>> 16) & 0xf000;
    if (path === undefined || isNestedArchive(path) || isEncrypted) continue;
    if (fileType !== 0 && fileType !== REGULAR_FILE) continue;
    if (method !== STORED && method !== DEFLATED) continue;
    entries.push({
      path,
      method,
      crc: long(16),
      compressed: long(20),
      size: long(24),
      local,
      rawName,
    });
  }
  // The declared number of records has to fill the directory exactly, so a count that is too low
  // fails here.
  if (at !== directory.end) throw unreadable();
  return entries;
}

/** Sizes and checksum come from the directory: a zip written to a stream has none up here. */
function compressedBytes(members: Uint8Array, entry: ZipEntry): Uint8Array {
  const { short, long } = fieldsAt(viewOf(members), entry.local);
  if (long(0) !== LOCAL_HEADER.signature || short(8) !== entry.method) throw unreadable();
  const nameStart = entry.local + LOCAL_HEADER.bytes;
  const nameBytes = short(26);
  // Different raw names can decode to the same text, so the bytes are compared.
  const isSameName =
    nameBytes === entry.rawName.length &&
    entry.rawName.every((byte, index) => byte === members[nameStart + index]);
  const start = nameStart + nameBytes + short(28);
  if (!isSameName || start + entry.compressed > members.length) throw unreadable();
  return members.subarray(start, start + entry.compressed);
}

/** Lists a zip without inflating anything. */
export function zipEntries(bytes: Uint8Array, limits: ArchiveLimits) {
  const directory = findDirectory(viewOf(bytes), limits);
  // Ends where the directory starts, so a member's data can't reach into the directory.
  const members = bytes.subarray(0, directory.start);
  const budget = createTimeBudget();
  return {
    entries: readDirectory(bytes, directory),
    /** Nothing for a member that is too large to be read. */
    read(entry: ZipEntry): Uint8Array | undefined {
      if (entry.size > limits.fileBytes) return undefined;
      // Judged by the declared sizes, before any inflating is done.
      if (exceedsRatio(entry.size, entry.compressed, limits)) throw tooLarge();
      const compressed = compressedBytes(members, entry);
      const data =
        entry.method === STORED ? compressed : inflateExactly(compressed, entry.size, budget);
      // A stored member skips `inflateExactly`, so this is where its two declared sizes are found
      // to differ.
      if (data.length !== entry.size || crc32(data) !== entry.crc) throw unreadable();
      return data;
    },
  };
}
