/*
 * Turns the texts of an agent's home into what may be passed on. Each settings file goes through
 * the projection of its format, secret files are left out or cut down to provider keys, and other
 * texts pass unchanged. When secrets are included, the projections also fill a shared set with the
 * variable names that the kept settings refer to, and the ".env" filter then reads that set.
 */
import { isAgentImportSecretFile, readAgentImportConfig } from "./config-files.ts";
import { readDotEnv } from "./dot-env.ts";
import { hermesConfigHasSecrets, manualKeys, projectHermesConfig } from "./hermes-config.ts";
import { openClawConfigHasSecrets, projectOpenClawConfig } from "./openclaw-config.ts";
import { providerKeyVars } from "./providers.ts";

export interface SecretsChoice {
  /** Keeps the keys of supported model providers. All other secrets stay behind in any case. */
  includeSecrets?: boolean;
}

const configFormats = new Map([
  ["openclaw.json", { project: projectOpenClawConfig, hasSecrets: openClawConfigHasSecrets }],
  ["config.yaml", { project: projectHermesConfig, hasSecrets: hermesConfigHasSecrets }],
]);

/**
 * A settings text that can't be read becomes empty instead of passing through raw.
 */
function projectConfig(path: string, text: string, referenced?: Set<string>): string {
  const format = configFormats.get(path);
  if (!format) return text;
  const config = readAgentImportConfig(path, text);
  return config ? format.project(config, referenced) : "";
}

/**
 * With OPENAI_API_KEY, OPENAI_BASE_URL and GITHUB_TOKEN in the text, the first two lines stay, and
 * the third only if `referenced` has its name.
 */
function providerLines(dotEnv: string, referenced: ReadonlySet<string>): string {
  const entries = readDotEnv(dotEnv);
  const keys = providerKeyVars([...entries.keys()]);
  return [...entries]
    .filter(([name]) => keys.has(name) || referenced.has(name))
    .map(([name, { literal }]) => `${name}=${literal}\n`)
    .join("");
}

/** The texts that may leave a home, by their home paths. */
export function prepareAgentImportFiles(
  files: ReadonlyMap<string, string>,
  { includeSecrets }: SecretsChoice = {},
): Map<string, string> {
  // The set doubles as the switch: undefined means that no secret file enters the result.
  const referenced = includeSecrets ? new Set<string>() : undefined;
  const prepared = new Map<string, string>();
  for (const [path, text] of files) {
    if (!isAgentImportSecretFile(path)) prepared.set(path, projectConfig(path, text, referenced));
  }
  if (!referenced) return prepared;
  // ".env" comes after the settings, which name the variables that it has to keep.
  const [dotEnv, auth] = [files.get(".env"), files.get("auth.json")];
  if (dotEnv !== undefined) prepared.set(".env", providerLines(dotEnv, referenced));
  if (auth !== undefined) {
    prepared.set("auth.json", manualKeys(readAgentImportConfig("auth.json", auth)));
  }
  return prepared;
}

export function stripAgentImportSecrets(path: string, text: string): string {
  return isAgentImportSecretFile(path) ? "" : projectConfig(path, text);
}

export function hasAgentImportSecrets(path: string, text: string): boolean {
  if (isAgentImportSecretFile(path)) return text.trim() !== "";
  const format = configFormats.get(path);
  // Unreadable settings count as holding no secrets, in step with projectConfig, which empties
  // them.
  const config = format && readAgentImportConfig(path, text);
  return config ? format.hasSecrets(config) : false;
}
