/*
 * Agent import, as a server and a web client enter it. A backup takes this road:
 * openAgentImportArchive, chooseAgentImportFiles, agentImportUpload and agentImportSkillFiles, then
 * parseAgentImport and resolveAgentImportNames. A folder or a document starts at parseAgentImport.
 */
export { safeArchivePath } from "./archive/archive-path.ts";
export { AGENT_IMPORT_ARCHIVE_LIMITS, AgentImportArchiveError } from "./archive/limits.ts";
export { openAgentImportArchive } from "./archive/open-archive.ts";
export * from "./combine-instructions.ts";
export { isAgentImportSecretFile, readAgentImportConfig } from "./config/config-files.ts";
export { parseDotEnv } from "./config/dot-env.ts";
export { mcpServerImportable } from "./config/mcp-servers.ts";
export * from "./config/prepare-files.ts";
export { AGENT_IMPORT_PROVIDER_KEYS, normalizeImportProvider } from "./config/providers.ts";
export * from "./credentials.ts";
export { agentImportFolder, isAgentHome } from "./folder-choice.ts";
export { isAgentImportCandidate } from "./home-paths.ts";
export * from "./plan.ts";
export * from "./sources/hand-over-prompt.ts";
export { bundledSkillNames } from "./sources/hermes.ts";
export * from "./upload.ts";
