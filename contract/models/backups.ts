/*
 * Builds the list of models that a user can choose as backups, and compares and reorders such
 * choices. Catalog and connections are grouped by canonical provider id, so that different
 * spellings of one provider meet, and each model is then paired with the connections that serve
 * it. OpenAI-compatible servers take a separate path: their model ids come from the connection,
 * and the catalog only adds names to them.
 */
import type { ModelCatalogEntry } from "./catalog.ts";
import { connectionDisplayName } from "./connection-names.ts";
import { OPENAI_COMPATIBLE_PROVIDER_ID, type ModelCredential } from "./connections.ts";
import { canonicalPiProviderId } from "./provider-ids.ts";
import type { ModelBackupChoice } from "./roles.ts";

/** Equal for the same model, whichever connection serves it. */
export function backupChoiceKey({ provider, modelId }: ModelBackupChoice): string {
  return JSON.stringify([canonicalPiProviderId(provider), modelId]);
}

/**
 * Unlike backupChoiceKey, this tells apart the same model on two connections. An absent
 * `credentialId` becomes null, which equals no string id.
 */
export function modelRoleChoiceKey(
  choice: ModelBackupChoice & { credentialId?: string | undefined },
): string {
  const { provider, modelId, credentialId = null } = choice;
  return JSON.stringify([canonicalPiProviderId(provider), modelId, credentialId]);
}

/**
 * Order counts, so [A, B] and [B, A] differ. The connection doesn't, as backupChoiceKey leaves it
 * out.
 */
export function sameBackupChoices(
  one: readonly ModelBackupChoice[],
  other: readonly ModelBackupChoice[],
): boolean {
  const keys = other.map(backupChoiceKey);
  return one.length === keys.length && one.every((item, at) => backupChoiceKey(item) === keys[at]);
}

/** Swaps the item with the one that lies `offset` further. */
export function moveBackupChoice<Item>(
  list: readonly Item[],
  index: number,
  offset: number,
): readonly Item[] {
  const target = index + offset;
  // With index 0 and offset -1 the target is -1, which no list has, so the very same list comes
  // back and not a copy.
  if (!(index in list) || !(target in list)) return list;
  // Tells from which position each place takes its item: for [A, B, C], index 0 and offset 1,
  // place 0 takes B, place 1 takes A and place 2 keeps C.
  const from = (at: number) => (at === index ? target : at === target ? index : at);
  return list.map((item, at) => list[from(at)] ?? item);
}

export interface BackupOption extends ModelBackupChoice {
  label: string;
  providerName: string;
  /** Absent for a model that the deployment serves. */
  credentialId?: string;
  connectionName: string;
}

/** Every model that the user can choose, once for each connection that serves it. */
export function connectedBackupOptions(
  catalog: readonly ModelCatalogEntry[],
  connections: readonly ModelCredential[],
): BackupOption[] {
  const connectionsOf = byProvider(connections);
  // Compatible servers are left out here because their options are built from the connections
  // below; otherwise they could be listed twice.
  const models = byProvider(
    catalog.filter((model) => !model.placeholder && !isCompatibleServer(model)),
  );
  return [
    ...[...models].flatMap(([provider, entries]) =>
      providerOptions(entries, connectionsOf.get(provider)),
    ),
    ...connections
      .filter(isCompatibleServer)
      .flatMap((connection) => compatibleServerOptions(connection, catalog)),
  ];
}

const isCompatibleServer = ({ provider }: { provider: string }) =>
  provider === OPENAI_COMPATIBLE_PROVIDER_ID;

function byProvider<Item extends { provider: string }>(items: readonly Item[]) {
  const groups = new Map<string, Item[]>();
  for (const item of items) {
    const provider = canonicalPiProviderId(item.provider);
    const group = groups.get(provider);
    if (group) group.push(item);
    else groups.set(provider, [item]);
  }
  return groups;
}

function providerOptions(
  models: readonly ModelCatalogEntry[],
  connections?: readonly ModelCredential[],
): BackupOption[] {
  // Without a connection only managed models are offered, and without a `credentialId`. Once the
  // provider has a connection, its managed models too are listed only under that connection.
  if (!connections) {
    return models
      .filter((model) => model.managed)
      .map((model) => ({ ...modelOption(model), connectionName: modelOption(model).providerName }));
  }
  // A model without `credentialIds` goes with each connection of its provider, whereas one with an
  // empty list goes with none.
  return connections.flatMap((connection) =>
    models
      .filter((model) => model.credentialIds?.includes(connection.id) ?? true)
      .map((model) => connectionOption(connection, modelOption(model))),
  );
}

function compatibleServerOptions(
  connection: ModelCredential,
  catalog: readonly ModelCatalogEntry[],
): BackupOption[] {
  // An empty `enabledModelIds` still counts and yields no options; `modelId` steps in only when
  // the list is null or undefined.
  const listed = connection.enabledModelIds ?? [connection.modelId ?? ""];
  // Trimming comes before the set removes duplicates, so [" a", "a", ""] leaves the one id "a".
  const modelIds = new Set(listed.map((id) => id.trim()).filter((id) => id !== ""));
  return Array.from(modelIds, (id) => {
    const known = catalog.find((model) => isCompatibleServer(model) && model.id === id);
    // An id that the catalog doesn't know is still offered, with the id as its label and the
    // provider id as its provider name.
    const model = known ?? { provider: OPENAI_COMPATIBLE_PROVIDER_ID, id, label: id };
    return connectionOption(connection, modelOption(model));
  });
}

type ModelOption = Omit<BackupOption, "credentialId" | "connectionName">;

function modelOption(
  model: Pick<ModelCatalogEntry, "provider" | "providerName" | "id" | "label">,
): ModelOption {
  const { provider, providerName = provider, id, label } = model;
  return { provider, modelId: id, label, providerName };
}

function connectionOption(connection: ModelCredential, model: ModelOption): BackupOption {
  const connectionName = connectionDisplayName(connection, model.providerName);
  return { ...model, credentialId: connection.id, connectionName };
}
