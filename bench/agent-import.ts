import { randomBytes } from "node:crypto";
import { Gunzip, unzipSync } from "fflate";
import { AGENT_IMPORT_ARCHIVE_LIMITS } from "#shared/server/agent-import/archive/limits.ts";
import { openAgentImportArchive } from "#shared/server/agent-import/archive/open-archive.ts";
import { type TarMember, tarOf, zipOf } from "#tests/archives.ts";
import { type Measures, timeOf } from "./measure.ts";

const MIB = 1024 * 1024;

const notes = (): TarMember[] =>
  Array.from({ length: AGENT_IMPORT_ARCHIVE_LIMITS.entries }, (_, day) => ({
    name: `memory/${day}.md`,
    data: randomBytes(64).toString("hex"),
  }));

/** Base64 of random bytes compresses to three quarters, so the archive has about 250 MiB. */
function logs(): TarMember[] {
  const data = Buffer.from(randomBytes(0.75 * MIB).toString("base64"));
  return Array.from({ length: 320 }, (_, index) => ({ name: `logs/${index}.log`, data }));
}

function gunzipAlone(bytes: Uint8Array) {
  const gunzip = new Gunzip(() => {});
  for (let start = 0; start < bytes.length; start += 16_384) {
    gunzip.push(bytes.subarray(start, start + 16_384), start + 16_384 >= bytes.length);
  }
}

/** The archive is packed once, and only when its measure is wanted. */
function opening(
  name: string,
  pack: () => Uint8Array,
  inflate: (bytes: Uint8Array) => unknown,
): Measures {
  let packed: Uint8Array | undefined;
  return {
    async [`backup, ${name}`]() {
      const bytes = (packed ??= pack());
      return {
        [`backup, ${name}: opened, ms`]: timeOf(() => openAgentImportArchive(bytes)),
        [`backup, ${name}: inflating alone, ms`]: timeOf(() => inflate(bytes)),
      };
    },
  };
}

export const agentImport: Measures = {
  ...opening("zip of 50,000 entries", () => zipOf(notes()), unzipSync),
  ...opening("tar.gz of 50,000 entries", () => tarOf(notes()), gunzipAlone),
  ...opening("tar.gz near the size limit", () => tarOf(logs()), gunzipAlone),
};
