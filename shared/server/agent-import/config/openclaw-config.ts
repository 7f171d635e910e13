/*
 * Reduces "openclaw.json" to its agents, models and tool servers, written as JSON. When
 * `referenced` is given, the access fields of providers and the environment variables that hold
 * provider keys are added. `variablesOf` merges the two places where variables may stand, and
 * serves both that projection and the test for secrets.
 */
import type { JsonObject } from "#contract/record.ts";
import { fieldAt, listOf, mapFields, recordOf, textOf } from "../fields.ts";
import { projectMcpServers } from "./mcp-servers.ts";
import { providerKeyVars, providersAccess, supportedEntries } from "./providers.ts";

/**
 * A model is either a plain name or a record with a `primary` name; of the record, nothing else is
 * kept.
 */
function projectModel(model: unknown) {
  const primary = textOf(fieldAt(model, "primary"));
  return primary === undefined ? textOf(model) : { primary };
}

/** The rest of the path would tell the user's name and folders. */
function folderName(path: string): string {
  // Splits on both kinds of slash, and skips the empty segment that a trailing one leaves:
  // "C:\\work\\ada\\" gives "ada".
  return path.split(/[/\\]/).findLast((segment) => segment !== "") ?? "";
}

function projectAgent(agent: unknown) {
  const { id, model, workspace } = recordOf(agent);
  return {
    id: textOf(id),
    model: projectModel(model),
    workspace: typeof workspace === "string" ? folderName(workspace) : undefined,
  };
}

function variablesOf({ env }: JsonObject): JsonObject {
  // Variables under `vars` win over those directly in `env`, since they are spread last. The
  // `vars` record itself also remains as a field.
  return { ...recordOf(env), ...recordOf(fieldAt(env, "vars")) };
}

function secretsOf(config: JsonObject, referenced: Set<string>) {
  const all = fieldAt(config, "models", "providers");
  const providers = providersAccess(all, ["apiKey", "baseUrl"], referenced);
  const variables = variablesOf(config);
  const wanted = providerKeyVars(Object.keys(variables));
  // Also drops values that aren't strings.
  const kept = Object.entries(variables).filter(
    ([name, value]) => wanted.has(name) && typeof value === "string",
  );
  return {
    models: providers && { providers },
    env: kept.length > 0 ? { vars: Object.fromEntries(kept) } : undefined,
  };
}

/** What an import takes of "openclaw.json". Keys stay in it only when `referenced` is given. */
export function projectOpenClawConfig(config: JsonObject, referenced?: Set<string>): string {
  const { defaults, entries, list } = recordOf(config["agents"]);
  const projection = {
    agents: {
      defaults: { model: projectModel(fieldAt(defaults, "model")) },
      entries: mapFields(entries, projectAgent),
      list: listOf(list).map(projectAgent),
    },
    mcp: { servers: projectMcpServers(fieldAt(config, "mcp", "servers")) },
    ...(referenced && secretsOf(config, referenced)),
  };
  return JSON.stringify(projection, null, 2);
}

export function openClawConfigHasSecrets(config: JsonObject): boolean {
  const providers = supportedEntries(fieldAt(config, "models", "providers"));
  // The mere presence of `apiKey` counts, even if it is empty or only refers to a variable.
  if (providers.some(([, settings]) => "apiKey" in settings)) return true;
  return providerKeyVars(Object.keys(variablesOf(config))).size > 0;
}
