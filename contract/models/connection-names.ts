import { compatibleConnectionName } from "./compatible-servers.ts";
import { OPENAI_COMPATIBLE_PROVIDER_ID, type ModelCredential } from "./connections.ts";

/** The provider's name, with the user's own label if that says more. */
export function connectionDisplayName(
  connection: Pick<ModelCredential, "provider" | "label" | "baseUrl">,
  providerName: string,
  ignoredLabels: readonly string[] = [],
): string {
  const { provider, baseUrl } = connection;
  const name =
    provider === OPENAI_COMPATIBLE_PROVIDER_ID
      ? compatibleConnectionName(baseUrl, providerName)
      : providerName;
  const label = connection.label.trim();
  if (["", provider, providerName, ...ignoredLabels].includes(label)) return name;
  if (label.toLowerCase().startsWith(providerName.toLowerCase())) return label;
  return `${name} (${label})`;
}

/** "Model (Provider, Label)" in place of brackets within brackets. */
export function withConnectionName(modelLabel: string, connectionName: string): string {
  const [, name, label] = /^(.+) \((.+)\)$/.exec(connectionName) ?? [];
  return `${modelLabel} (${name && label ? `${name}, ${label}` : connectionName})`;
}
