/*
 * Finds the skills of a home and judges how ready each one is for a bot. `skillItems` walks the
 * skill paths in sorted order, `skillItem` parses one text, and `readiness` derives warnings and a
 * status from its requirements, its body and the list of its folder's other files. A text that
 * can't be used ends up in `skipped`, so one bad skill doesn't stop the rest.
 */
import type { AgentImportNeed, AgentImportStatus } from "#contract/work/agent-import.ts";
import { AGENT_IMPORT_MAX_FILE_LENGTH } from "#contract/work/import-files.ts";
import type { AgentImportSkill, AgentImportWarning } from "#contract/work/import-plan.ts";
import { parseSkillMd } from "../../skills/skill-md.ts";
import { isSkillPath } from "../home-paths.ts";
import {
  type ParsedAgent,
  type SkillFileLists,
  withLineFeeds,
  withoutByteOrderMark,
} from "./items.ts";
import { skillRequirements } from "./skill-requirements.ts";

/**
 * The Hermes parser cuts this prefix off an id to get the path back, so ids must start with it.
 */
export const SKILL_ID_PREFIX = "skills:";

/**
 * The folder name must start a line or follow one of these characters. "`scripts/a" and
 * "./scripts/a" count, "transcripts/a" doesn't.
 */
const folderReference = /\{baseDir\}|(?:^|[\s(`'"/])(?:scripts|references|templates|assets)\//;

const runnableLanguages = [
  "bash|sh|shell|zsh|fish|console|powershell|pwsh|ps1|cmd|bat|python|python3|py|javascript|js|node",
  "typescript|ts|ruby|rb|perl|php|applescript|osascript|lua|go|rust",
].join("|");
/**
 * Matches a "#!" at the start of a line or a fence with a runnable language. The closing `\b`
 * keeps "golang" from passing as "go".
 */
const startOfCode = new RegExp(`^(?:#!|\\s*(?:\`{3,}|~{3,})\\s*(?:${runnableLanguages})\\b)`, "i");

function readiness(text: string, body: string, otherFiles: readonly string[]) {
  const { names, otherPlatform } = skillRequirements(text);
  const usesFolder = folderReference.test(body);
  // Script files count only when the body refers to the folder. `otherFiles` holds paths relative
  // to the skill's folder, as in "scripts/a".
  const runsCode =
    body.split("\n").some((line) => startOfCode.test(line)) ||
    (usesFolder && otherFiles.some((path) => path.startsWith("scripts/")));

  const warnings: AgentImportWarning[] = [];
  if (names.length > 0 || otherPlatform) warnings.push("needs_setup");
  if (usesFolder) warnings.push("bundled_files");
  if (runsCode) warnings.push("runs_code");

  const needs: AgentImportNeed[] = [];
  if (names.length > 0) needs.push({ kind: "requires", names });
  if (usesFolder) needs.push({ kind: "bundled_files" });

  // There is one status but there may be several warnings, so the strongest obstacle wins:
  // platform, then needs, then code. A skill that needs setup and runs code shows "needs_setup"
  // and keeps both warnings.
  let status: AgentImportStatus = { kind: "ready" };
  if (otherPlatform) status = { kind: "unsupported", reason: "other_platform" };
  else if (needs.length > 0) status = { kind: "needs_setup", needs };
  else if (runsCode) status = { kind: "needs_review", reason: "runs_code" };
  return { warnings, status };
}

/** Nothing for a text that is no valid skill. The item keeps the text exactly as it came. */
export function skillItem(
  id: string,
  content: string,
  otherFiles: readonly string[] = [],
): AgentImportSkill | undefined {
  // Checked before any parsing, so an overlong text costs no work. A text of exactly the limit
  // still passes.
  if (content.length > AGENT_IMPORT_MAX_FILE_LENGTH) return undefined;
  // Only this cleaned copy is parsed and judged; the item gets `content`.
  const text = withLineFeeds(withoutByteOrderMark(content));
  const parsed = parseSkillMd(text);
  if ("error" in parsed) return undefined;
  const { name, description, body } = parsed;
  return { id, title: name, name, description, content, ...readiness(text, body, otherFiles) };
}

export type FoundSkills = Pick<ParsedAgent, "skills" | "skipped">;

export function skillItems(
  files: ReadonlyMap<string, string>,
  skillFiles: SkillFileLists = {},
): FoundSkills {
  const found: FoundSkills = { skills: [], skipped: [] };
  // Sorting makes the order of the result independent of the order of the map.
  for (const path of [...files.keys()].filter(isSkillPath).toSorted()) {
    const skill = skillItem(SKILL_ID_PREFIX + path, files.get(path) ?? "", skillFiles[path]);
    if (skill) found.skills.push(skill);
    else found.skipped.push({ path, reason: "invalid_skill" });
  }
  return found;
}
