/*
 * Reduces "config.yaml" and "auth.json" to the fields an import uses. Model names and tool servers
 * are projected in any case; access fields of supported providers are added only when the caller
 * passes `referenced`, which goes on to the provider helpers. `hermesConfigHasSecrets` looks for
 * keys in the same three places that `secretsOf` draws from: the model, the providers and the
 * custom providers.
 */
import { stringify } from "yaml";
import type { JsonObject } from "#contract/record.ts";
import { listOf, recordOf, textOf } from "../fields.ts";
import { projectMcpServers } from "./mcp-servers.ts";
import {
  type AccessFields,
  isSupportedProvider,
  providerAccess,
  providersAccess,
  supportedEntries,
} from "./providers.ts";

const accessFields: AccessFields = ["api_key", "base_url"];

function customProviders(config: JsonObject): JsonObject[] {
  const providers = listOf(config["custom_providers"]).map(recordOf);
  return providers.filter(({ name }) => isSupportedProvider(name));
}

function secretsOf(config: JsonObject, referenced: Set<string>) {
  const model = recordOf(config["model"]);
  const custom = customProviders(config).flatMap((provider) => {
    const access = providerAccess(provider, accessFields, referenced);
    return access ? [{ name: provider["name"], ...access }] : [];
  });
  // The model's own key depends on the provider named beside it; without a supported one, its
  // access fields are left out.
  const isSupported = isSupportedProvider(model["provider"]);
  return {
    model: isSupported ? providerAccess(model, accessFields, referenced) : undefined,
    providers: providersAccess(config["providers"], accessFields, referenced),
    custom: custom.length > 0 ? custom : undefined,
  };
}

/** What an import takes of "config.yaml". Keys stay in it only when `referenced` is given. */
export function projectHermesConfig(config: JsonObject, referenced?: Set<string>): string {
  const model = recordOf(config["model"]);
  // Stays undefined without `referenced`, so the spread below adds nothing and the two provider
  // fields are left out of the YAML.
  const secrets = referenced && secretsOf(config, referenced);
  const projection = {
    model: {
      default: textOf(model["default"]),
      model: textOf(model["model"]),
      provider: textOf(model["provider"]),
      ...secrets?.model,
    },
    providers: secrets?.providers,
    custom_providers: secrets?.custom,
    mcp_servers: projectMcpServers(config["mcp_servers"]),
  };
  return stringify(projection);
}

/**
 * An empty or null key doesn't count as a secret, as only its truthiness is tested.
 */
export function hermesConfigHasSecrets(config: JsonObject): boolean {
  const model = recordOf(config["model"]);
  return [
    ...(isSupportedProvider(model["provider"]) ? [model] : []),
    ...supportedEntries(config["providers"]).map(([, settings]) => settings),
    ...customProviders(config),
  ].some((settings) => Boolean(settings["api_key"]));
}

/** What an import takes of "auth.json": the API keys that a person entered, and no sign-in tokens. */
export function manualKeys(auth: JsonObject | undefined): string {
  // Each key is rebuilt from three named fields, so anything else stored beside it, such as a
  // refresh token, is dropped. A pool goes entirely when its provider isn't supported or when no
  // manually entered API key is left in it.
  const pools = Object.entries(recordOf(auth?.["credential_pool"])).flatMap(([name, pool]) => {
    const keys = listOf(pool)
      .map(recordOf)
      .filter(({ auth_type, source }) => auth_type === "api_key" && source === "manual")
      .map(({ auth_type, source, access_token }) => ({
        auth_type,
        source,
        access_token: textOf(access_token),
      }));
    return isSupportedProvider(name) && keys.length > 0 ? [[name, keys] as const] : [];
  });
  return JSON.stringify({ credential_pool: Object.fromEntries(pools) });
}
