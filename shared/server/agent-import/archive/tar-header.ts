import { decodeText } from "./bytes.ts";
import { tooLarge, unreadable } from "./limits.ts";

export const TAR_BLOCK_BYTES = 512;

const SPACE = 0x20;
const NEWLINE = 0x0a;

/** A text field ends at its first NUL. */
export function tarText(field: Uint8Array): string {
  const end = field.indexOf(0);
  return decodeText(end === -1 ? field : field.subarray(0, end));
}

const sumOf = (bytes: Uint8Array) => bytes.reduce((sum, byte) => sum + byte, 0);

function octal(field: Uint8Array): number {
  const text = tarText(field);
  if (!/^ *[0-7]* *$/.test(text)) throw unreadable();
  return Number.parseInt(text.trim() || "0", 8);
}

function sizeOf(field: Uint8Array): number {
  const [first = 0] = field;
  if (first < 0x80) return octal(field);
  const size = field.subarray(1).reduce((value, digit) => value * 256 + digit, first & 0x7f);
  if (!Number.isSafeInteger(size)) throw tooLarge();
  return size;
}

/** The checksum counts its own field as spaces. */
export function verifyTarChecksum(block: Uint8Array) {
  const field = block.subarray(148, 156);
  if (octal(field) !== sumOf(block) - sumOf(field) + field.length * SPACE) throw unreadable();
}

export interface TarHeader {
  name: string;
  size: number;
  type: string;
  /** The list of a sparse file's parts goes on in further blocks before its data. */
  hasMoreParts: boolean;
}

export function readTarHeader(block: Uint8Array): TarHeader {
  const name = tarText(block.subarray(0, 100));
  // GNU's own format has a blank after "ustar", and times or a list of parts where others have a prefix.
  const hasPrefix = tarText(block.subarray(257, 262)) === "ustar" && block[262] !== SPACE;
  const prefix = hasPrefix ? tarText(block.subarray(345, 500)) : "";
  const type = String.fromCharCode(block[156] ?? 0);
  return {
    name: prefix ? `${prefix}/${name}` : name,
    size: sizeOf(block.subarray(124, 136)),
    type,
    hasMoreParts: type === "S" && block[482] !== 0,
  };
}

/** As `hasMoreParts`, for one of those further blocks. */
export const continuesParts = (block: Uint8Array): boolean => block[504] !== 0;

/** The path that a pax header gives the next member. Each record is "length key=value\n". */
export function paxPath(data: Uint8Array): string | undefined {
  let path: string | undefined;
  for (let start = 0; start < data.length;) {
    const space = data.indexOf(SPACE, start);
    const length = space === -1 ? "" : tarText(data.subarray(start, space));
    const end = start + Number(length);
    if (!/^[1-9]\d*$/.test(length) || data[end - 1] !== NEWLINE) throw unreadable();
    const record = decodeText(data.subarray(space + 1, end - 1));
    if (record.indexOf("=") < 1) throw unreadable();
    if (record.startsWith("path=")) path = record.slice("path=".length);
    start = end;
  }
  return path;
}
