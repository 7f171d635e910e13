/*
 * Limits what an import upload may contain: which paths, how long each file, how many files and
 * how much text together. The path check runs for each file inside the array schema, while the
 * total length and the uniqueness of paths are checked over the whole list.
 */
import { z } from "zod";

export const AGENT_IMPORT_MAX_FILES = 500;
export const AGENT_IMPORT_MAX_FILE_LENGTH = 100_000;
export const AGENT_IMPORT_MAX_TOTAL_LENGTH = 4_000_000;
export const AGENT_IMPORT_MAX_PATH_LENGTH = 300;

/**
 * At most one folder may stand in front: "home/cron/jobs.json" matches, "a/b/.env" doesn't. Unlike
 * the Markdown ending, these names are case-sensitive.
 */
const settingsFile =
  /^(?:[^/]+\/)?(?:openclaw\.json|\.env|config\.yaml|auth\.json|cron\/jobs\.json|skills\/\.bundled_manifest)$/;

/** Markdown and the settings of an agent, by a path that can't lead out of the upload. */
export function isAgentImportPath(path: string): boolean {
  if (!/\.md$/i.test(path) && !settingsFile.test(path)) return false;
  if (/[\\\0]/.test(path) || /^[a-z]:/i.test(path)) return false;
  // An empty segment covers a leading slash and "a//b.md". This also stops "../.env", whose ".."
  // passes as the one folder that the settings pattern allows.
  return path.split("/").every((segment) => segment !== "" && segment !== "." && segment !== "..");
}

export const AgentImportFileSchema = z.strictObject({
  path: z
    .string()
    .min(1)
    .max(AGENT_IMPORT_MAX_PATH_LENGTH)
    .refine(isAgentImportPath, "Only relative Markdown and agent settings files can be imported."),
  content: z.string().max(AGENT_IMPORT_MAX_FILE_LENGTH),
});
export type AgentImportFile = z.infer<typeof AgentImportFileSchema>;

export const AgentImportFilesSchema = z
  .array(AgentImportFileSchema)
  .min(1)
  .max(AGENT_IMPORT_MAX_FILES)
  .refine(
    (files) =>
      files.reduce((total, { content }) => total + content.length, 0) <=
      AGENT_IMPORT_MAX_TOTAL_LENGTH,
    "The files are too large to import.",
  )
  .refine(
    (files) => new Set(files.map(({ path }) => path)).size === files.length,
    "Each file can be sent once.",
  );
export type AgentImportFiles = z.infer<typeof AgentImportFilesSchema>;
