/*
 * Turns the files of an OpenClaw workspace into one parsed agent. `parseOpenClaw` builds one file
 * map and hands it to the readers for skills, instructions and memory. What has no place in a bot
 * is reported as skipped, with a reason, and unchanged templates among instructions and memories
 * are kept but marked as stock.
 */
import type { AgentImportFile } from "#contract/work/import-files.ts";
import {
  isOpenClawDailyMemory,
  OPENCLAW_IDENTITY_FILE,
  OPENCLAW_INSTRUCTION_FILES,
  OPENCLAW_MEMORY_FILES,
  OPENCLAW_RUNTIME_FILES,
} from "../home-paths.ts";
import {
  byPath,
  fileMap,
  instructionItem,
  memoryItem,
  type ParsedAgent,
  type SkillFileLists,
  type Skipped,
  withLineFeeds,
} from "./items.ts";
import { parseOpenClawIdentity } from "./openclaw-identity.ts";
import { skillItems } from "./skill-items.ts";
import { isOpenClawDefault } from "./stock-files.ts";

type Files = ReadonlyMap<string, string>;

/**
 * `\W*` lets an emoji stand before the words, as in "## 💓 Heartbeats - go!". "First run" and
 * "session startup" must end the line, while "heartbeat" may go on.
 */
const runtimeHeading = /^#{1,6}\s\W*(?:first run$|session startup$|heartbeats?\b)/i;
const runtimeFile = /\b(?:BOOTSTRAP|HEARTBEAT|BOOT|memory\/YYYY-MM-DD)\.md\b/g;

/** Where instructions speak of OpenClaw's own start-up and heartbeat, which a bot doesn't have. */
export function openClawRuntimeMentions(text: string): string[] {
  const mentions = withLineFeeds(text)
    .split("\n")
    .map((line) => line.trim())
    .flatMap((line) => [
      ...(runtimeHeading.test(line) ? [line.replace(/^#+\s+/, "")] : []),
      ...(line.match(runtimeFile) ?? []),
    ]);
  // The set drops repeats and keeps the order of first mention.
  return [...new Set(mentions)];
}

function instructionsOf(files: Files): ParsedAgent["instructions"] {
  return OPENCLAW_INSTRUCTION_FILES.flatMap(({ path, role }) => {
    const text = files.get(path);
    if (!text?.trim()) return [];
    const stock = isOpenClawDefault(path, text);
    // A stock text gets no mentions, even when it names runtime files, and neither does a persona.
    const mentions = role === "working" && !stock ? openClawRuntimeMentions(text) : [];
    return [instructionItem(path, text, { role, stock, mentions })];
  });
}

function memoryOf(files: Files): ParsedAgent["memory"] {
  // Daily files are found by their paths and sorted, so the result doesn't depend on the order of
  // the upload. They follow the fixed memory files.
  const daily = [...files.keys()].filter(isOpenClawDailyMemory).toSorted();
  return [...OPENCLAW_MEMORY_FILES, ...daily].flatMap((path) => {
    const text = files.get(path);
    if (!text?.trim()) return [];
    // `memoryItem` sets `stock` to false, so the real answer has to come after the spread.
    return [{ ...memoryItem(path, path, path, text), stock: isOpenClawDefault(path, text) }];
  });
}

/** `root` is the workspace's folder, whose name stands in when the agent has none. */
export function parseOpenClaw(
  homeFiles: readonly AgentImportFile[],
  root: string,
  skillFiles: SkillFileLists = {},
): ParsedAgent {
  const files = fileMap(homeFiles);
  const { skills, skipped } = skillItems(files, skillFiles);
  const identityText = files.get(OPENCLAW_IDENTITY_FILE) ?? "";
  const identity = parseOpenClawIdentity(identityText);
  // Runtime files are listed by their presence alone, so an empty TOOLS.md is named too. A filled
  // label is shown as a path such as "IDENTITY.md: Emoji".
  const unused = [
    ...OPENCLAW_RUNTIME_FILES.filter((path) => files.has(path)),
    ...identity.unused.map((label) => `${OPENCLAW_IDENTITY_FILE}: ${label}`),
  ].map((path): Skipped => ({ path, reason: "runtime" }));
  // A missing identity file was read as "", which matches no listed template and so isn't reported
  // as a default.
  if (isOpenClawDefault(OPENCLAW_IDENTITY_FILE, identityText)) {
    unused.push({ path: OPENCLAW_IDENTITY_FILE, reason: "default" });
  }
  // The name falls back from the identity to the folder, where "workspace-ada" gives "ada", and
  // then to "OpenClaw".
  return {
    suggestedName: identity.name ?? /^workspace-(.+)$/s.exec(root)?.[1] ?? "OpenClaw",
    suggestedDescription: identity.description ?? "",
    instructions: instructionsOf(files),
    memory: memoryOf(files),
    skills,
    skipped: [...unused, ...skipped].toSorted(byPath),
  };
}
