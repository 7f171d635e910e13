import { agentImportFolder } from "../folder-choice.ts";
import { decodeText } from "./bytes.ts";
import { archiveLayout, type Member } from "./layout.ts";
import { AGENT_IMPORT_ARCHIVE_LIMITS, type ArchiveLimits, tooLarge, unreadable } from "./limits.ts";
import { tarEntries } from "./tar.ts";
import { zipEntries } from "./zip.ts";

export interface AgentImportArchive {
  /** Of its regular files, in the archive's order. */
  paths: string[];
  /** As the archive declares it. */
  size: (path: string) => number | undefined;
  read: (path: string) => string;
}

function createReader<Entry extends Member>(
  entries: readonly Entry[],
  bytesOf: (entry: Entry) => Uint8Array | undefined,
  limits: ArchiveLimits,
): AgentImportArchive {
  const layout = archiveLayout(entries);
  const listed = new Map<string, Entry>();
  const lookAlikes = new Set<string>();
  for (const entry of entries) {
    const path = layout(entry.path);
    if (path === undefined) continue;
    if (!listed.has(path)) listed.set(path, entry);
    else if (path.includes("\uFFFD")) lookAlikes.add(path);
    else throw unreadable();
  }
  // Names in an old code page may look alike. That matters only where one would be taken for the other.
  if (lookAlikes.size > 0) {
    const { files } = agentImportFolder([...listed.keys()]);
    if ([...lookAlikes].some((path) => files.has(path))) throw unreadable();
  }
  const texts = new Map<string, string>();
  let bytesRead = 0;

  function readFirst(path: string): string {
    const entry = listed.get(path);
    const data = entry && bytesOf(entry);
    if (!data) throw tooLarge();
    bytesRead += data.length;
    if (bytesRead > limits.readBytes) throw tooLarge();
    const text = decodeText(data);
    texts.set(path, text);
    return text;
  }

  return {
    paths: [...listed.keys()],
    size: (path) => listed.get(path)?.size,
    read: (path) => texts.get(path) ?? readFirst(path),
  };
}

/** Opens a zip or a tar.gz. Whatever the bytes are, the only failure is `AgentImportArchiveError`. */
export function openAgentImportArchive(
  bytes: Uint8Array,
  limits: ArchiveLimits = AGENT_IMPORT_ARCHIVE_LIMITS,
): AgentImportArchive {
  if (bytes.length > limits.archiveBytes) throw tooLarge();
  if (bytes[0] === 0x50 && bytes[1] === 0x4b) {
    const { entries, read } = zipEntries(bytes, limits);
    return createReader(entries, read, limits);
  }
  if (bytes[0] === 0x1f && bytes[1] === 0x8b) {
    return createReader(tarEntries(bytes, limits), ({ data }) => data, limits);
  }
  throw unreadable();
}
