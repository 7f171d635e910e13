import { AGENT_IMPORT_CONFIG_FILES } from "../config/config-files.ts";
import { isInDependencies, KNOWN_HOME_FILES } from "../home-paths.ts";
import { safeArchivePath } from "./archive-path.ts";
import { gunzipWithin } from "./inflate.ts";
import { type ArchiveLimits, tooLarge, unreadable } from "./limits.ts";
import {
  continuesParts,
  paxPath,
  readTarHeader,
  TAR_BLOCK_BYTES,
  tarText,
  verifyTarChecksum,
} from "./tar-header.ts";

export interface TarEntry {
  path: string;
  size: number;
  /** Only of the members that an import may want. */
  data?: Uint8Array;
}

const MAX_NAME_RECORD_BYTES = 65_536;

const keptNames = new Set([
  ...KNOWN_HOME_FILES,
  ...AGENT_IMPORT_CONFIG_FILES,
  "SKILL.md",
  "manifest.json",
  "jobs.json",
  ".bundled_manifest",
]);

/** A tar is read once, before anyone knows where its home is, so a file's name has to decide. */
function isWorthKeeping(path: string): boolean {
  if (isInDependencies(path)) return false;
  const [name = "", parent] = path.split("/").toReversed();
  const isMemory = name.endsWith(".md") && (parent === "memory" || parent === "memories");
  return isMemory || keptNames.has(name);
}

/** Bytes that are being collected, and what happens once they are complete. */
interface Collected {
  bytes: Uint8Array;
  filled: number;
  done: (bytes: Uint8Array) => void;
}

/** Lists a tar that arrives in chunks of any size, and holds only the members worth keeping. */
class TarStream {
  private readonly entries: TarEntry[];
  private readonly limits: ArchiveLimits;
  private readonly header = new Uint8Array(TAR_BLOCK_BYTES);
  /** A header or a member's data. Nothing once the end block has come. */
  private current: Collected | undefined;
  /** Padding and unwanted data before the next header. */
  private skip = 0;
  /** What a pax header or a long name has called the next member. */
  private nextName: string | undefined;
  private count = 0;
  private retained = 0;

  constructor(entries: TarEntry[], limits: ArchiveLimits) {
    this.entries = entries;
    this.limits = limits;
    this.awaitHeader(0);
  }

  push(chunk: Uint8Array) {
    let at = 0;
    while (this.current) {
      const skipped = Math.min(this.skip, chunk.length - at);
      this.skip -= skipped;
      at += skipped;
      const { current } = this;
      const part = chunk.subarray(at, at + current.bytes.length - current.filled);
      current.bytes.set(part, current.filled);
      current.filled += part.length;
      at += part.length;
      if (current.filled < current.bytes.length) return;
      current.done(current.bytes);
    }
  }

  /** A stream without its end block was cut off. */
  finish() {
    if (this.current) throw unreadable();
  }

  private awaitHeader(skip: number) {
    this.skip = skip;
    this.current = { bytes: this.header, filled: 0, done: () => this.readHeader() };
  }

  private skipParts(thenSkip: number) {
    const done = (block: Uint8Array) =>
      continuesParts(block) ? this.skipParts(thenSkip) : this.awaitHeader(thenSkip);
    this.current = { bytes: new Uint8Array(TAR_BLOCK_BYTES), filled: 0, done };
  }

  private readHeader() {
    if (this.header.every((byte) => byte === 0)) {
      if (this.count === 0) throw unreadable();
      this.current = undefined;
      return;
    }
    verifyTarChecksum(this.header);
    if (++this.count > this.limits.entries) throw tooLarge();
    const { name, size, type, hasMoreParts } = readTarHeader(this.header);
    const padding = (TAR_BLOCK_BYTES - (size % TAR_BLOCK_BYTES)) % TAR_BLOCK_BYTES;
    const isNameRecord = type === "x" || type === "L";
    const take = isNameRecord
      ? this.beginNameRecord(type, size)
      : this.beginMember(type, name, size);
    if (!take) {
      if (hasMoreParts) this.skipParts(size + padding);
      else this.awaitHeader(size + padding);
      return;
    }
    const endData = (data: Uint8Array) => {
      take(data);
      this.awaitHeader(padding);
    };
    this.current = { bytes: new Uint8Array(size), filled: 0, done: endData };
  }

  /** Answers what takes the data, or nothing when it is to be skipped. */
  private beginNameRecord(type: "x" | "L", size: number): Collected["done"] | undefined {
    if (size > MAX_NAME_RECORD_BYTES) return undefined;
    return (data) => {
      this.nextName = type === "x" ? paxPath(data) : tarText(data);
    };
  }

  /** Answers likewise. Links and devices are never listed, so their names don't matter. */
  private beginMember(type: string, ownName: string, size: number): Collected["done"] | undefined {
    const name = this.nextName ?? ownName;
    this.nextName = undefined;
    const isFile = type === "0" || type === "\0" || type === "7";
    const isFolder = type === "5";
    const path = isFile || isFolder ? safeArchivePath(name) : undefined;
    if (isFolder || path === undefined) return undefined;
    const entry: TarEntry = { path, size };
    this.entries.push(entry);
    if (size > this.limits.fileBytes || !isWorthKeeping(path)) return undefined;
    this.retained += size;
    if (this.retained > this.limits.retainedBytes) throw tooLarge();
    return (data) => {
      entry.data = data;
    };
  }
}

/** Lists a tar that is compressed with gzip. */
export function tarEntries(bytes: Uint8Array, limits: ArchiveLimits): TarEntry[] {
  const entries: TarEntry[] = [];
  const tar = new TarStream(entries, limits);
  gunzipWithin(bytes, limits, (chunk) => tar.push(chunk));
  tar.finish();
  return entries;
}
