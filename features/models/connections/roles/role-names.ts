import { backupChoiceKey, type BackupOption } from "#contract/models/backups.ts";
import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import { connectionDisplayName } from "#contract/models/connection-names.ts";
import type { ModelCredential } from "#contract/models/connections.ts";
import type { ModelRoleChoice } from "#contract/models/roles.ts";
import { isSameProvider } from "#shared/models/catalog.ts";
import type { ProviderEntry } from "../providers.ts";

export interface RoleSources {
  catalog: readonly ModelCatalogEntry[];
  options: readonly BackupOption[];
  credentials: readonly ModelCredential[];
  providers: readonly ProviderEntry[];
}

/** What is known of a chosen model. One that nobody offers any more goes by its ids. */
export function describeRoleChoice(choice: ModelRoleChoice, sources: RoleSources) {
  const { catalog, options, credentials, providers } = sources;
  const { provider, modelId, credentialId } = choice;
  const entry = catalog.find(
    (each) => each.id === modelId && isSameProvider(each.provider, provider),
  );
  const key = backupChoiceKey(choice);
  const option = options.find((each) => backupChoiceKey(each) === key);
  const providerName =
    entry?.providerName ??
    option?.providerName ??
    providers.find(({ id }) => id === provider)?.name ??
    provider;
  const connection = credentials.find((each) =>
    credentialId === undefined ? isSameProvider(each.provider, provider) : each.id === credentialId,
  );
  return {
    label: entry?.label ?? option?.label ?? modelId,
    providerName,
    connection,
    servedBy: connection ? connectionDisplayName(connection, providerName) : providerName,
    thinkingLevels: entry?.thinkingLevels?.filter((level) => level !== "off") ?? [],
  };
}
