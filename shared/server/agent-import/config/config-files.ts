/*
 * Parses a config file into a record, as YAML for "config.yaml" and as relaxed JSON for any other
 * path. Either result must then pass the same check of shape, depth and key names, so callers meet
 * one kind of failure, undefined.
 */
import JSON5 from "json5";
import { isRecord, type JsonObject } from "#contract/record.ts";
import { readYaml } from "../read-yaml.ts";

/** By their home paths. */
export const AGENT_IMPORT_CONFIG_FILES: ReadonlySet<string> = new Set([
  "openclaw.json",
  ".env",
  "config.yaml",
  "auth.json",
  "cron/jobs.json",
  "skills/.bundled_manifest",
]);

const MAX_DEPTH = 32;
const MAX_ALIASES = 20;
const forbiddenKeys = new Set(["__proto__", "constructor", "prototype"]);

export function isAgentImportSecretFile(path: string): boolean {
  return path === ".env" || path === "auth.json";
}

function safeTree(value: unknown, depth = 0): boolean {
  // The config itself has depth 0, so a value at depth 32 passes and one at 33 fails, scalars
  // included. The limit also ends the recursion for a value that contains itself.
  if (depth > MAX_DEPTH) return false;
  if (typeof value !== "object" || value === null) return true;
  return Object.entries(value).every(
    ([key, field]) => !forbiddenKeys.has(key) && safeTree(field, depth + 1),
  );
}

function readRelaxedJson(text: string): unknown {
  try {
    return JSON5.parse(text);
  } catch {
    return undefined;
  }
}

/** Nothing for a file that doesn't parse, is no record, nests too deeply or names a prototype. */
export function readAgentImportConfig(path: string, text: string): JsonObject | undefined {
  const config =
    path === "config.yaml"
      ? readYaml(text, { schema: "core", resolveKnownTags: false }, MAX_ALIASES)
      : readRelaxedJson(text);
  return isRecord(config) && safeTree(config) ? config : undefined;
}
