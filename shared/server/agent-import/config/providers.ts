import { isRecord, type JsonObject } from "#contract/record.ts";
import { recordOf, textOf } from "../fields.ts";

/** The variables that hold a model provider's key, and the provider of each. */
export const AGENT_IMPORT_PROVIDER_KEYS: Readonly<Record<string, string>> = {
  OPENROUTER_API_KEY: "openrouter",
  ANTHROPIC_API_KEY: "anthropic",
  OPENAI_API_KEY: "openai",
  GEMINI_API_KEY: "google",
  GOOGLE_API_KEY: "google",
  DEEPSEEK_API_KEY: "deepseek",
  XAI_API_KEY: "xai",
  MINIMAX_API_KEY: "minimax",
  KIMI_API_KEY: "kimi-coding",
  MOONSHOT_API_KEY: "moonshotai",
  MISTRAL_API_KEY: "mistral",
  GROQ_API_KEY: "groq",
};

const supportedProviders = new Set(Object.values(AGENT_IMPORT_PROVIDER_KEYS));

const aliases = new Map([
  ["gemini", "google"],
  ["google-gemini", "google"],
  ["claude", "anthropic"],
  ["x-ai", "xai"],
  ["grok", "xai"],
  ["kimi", "kimi-coding"],
  ["moonshot", "moonshotai"],
  ["z-ai", "zai"],
  ["zhipu", "zai"],
]);

export function normalizeImportProvider(name: string): string {
  const id = name.trim().toLowerCase();
  return aliases.get(id) ?? id;
}

export function isSupportedProvider(name: unknown): boolean {
  return supportedProviders.has(normalizeImportProvider(textOf(name) ?? ""));
}

/** Of a map from provider names to their settings. */
export function supportedEntries(providers: unknown): [string, JsonObject][] {
  return Object.entries(recordOf(providers)).flatMap(([name, settings]) =>
    isSupportedProvider(name) && isRecord(settings) ? [[name, settings]] : [],
  );
}

/** The names that hold a provider's key, each with the name that would hold its base URL. */
export function providerKeyVars(names: readonly string[]): Set<string> {
  const keys = names.filter((name) => Object.hasOwn(AGENT_IMPORT_PROVIDER_KEYS, name));
  return new Set(keys.flatMap((key) => [key, key.replace(/_API_KEY$/, "_BASE_URL")]));
}

/** Keeps a key, or a reference to one, and adds the variables that it names to `referenced`. */
function noteReferences(key: unknown, referenced: Set<string>) {
  if (typeof key === "string") {
    for (const [, name = ""] of key.matchAll(/\$\{([A-Za-z_]\w*)\}/g)) referenced.add(name);
    return key;
  }
  const { source, id } = recordOf(key);
  if (source !== "env" || typeof id !== "string") return undefined;
  referenced.add(id);
  return { source, id };
}

/** What a program calls a provider's key and its base URL. */
export type AccessFields = readonly [key: string, baseUrl: string];

/** A provider's key and base URL and nothing else of its settings. Nothing when it has neither. */
export function providerAccess(
  settings: JsonObject,
  [key, baseUrl]: AccessFields,
  referenced: Set<string>,
): JsonObject | undefined {
  const address = textOf(settings[baseUrl])?.trim() ? settings[baseUrl] : undefined;
  if (settings[key] === undefined && address === undefined) return undefined;
  return { [key]: noteReferences(settings[key], referenced), [baseUrl]: address };
}

/** The same for a map of providers. Nothing when none of them has either. */
export function providersAccess(
  providers: unknown,
  fields: AccessFields,
  referenced: Set<string>,
): JsonObject | undefined {
  const kept = supportedEntries(providers)
    .map(([name, settings]) => [name, providerAccess(settings, fields, referenced)] as const)
    .filter(([, access]) => access !== undefined);
  return kept.length > 0 ? Object.fromEntries(kept) : undefined;
}
