import {
  backupChoiceKey,
  type BackupOption,
  modelRoleChoiceKey,
} from "#contract/models/backups.ts";
import { withConnectionName } from "#contract/models/connection-names.ts";
import type { ModelRoleChoice, ModelRoleUpdate, ModelRoleView } from "#contract/models/roles.ts";
import type { ModelChoice } from "#shared/models/choices.ts";
import { modelRoleListPatch } from "#shared/models/role-settings.ts";

/** What a model is picked for: the primary's empty place, a new fallback, or an entry of the list. */
export type RoleSlot = "empty primary" | "add" | number;

/** The primary, if there is one, and then the fallbacks. */
export const roleList = ({ primary, backups }: ModelRoleView): ModelRoleChoice[] =>
  primary ? [primary, ...backups] : backups;

/** Entry 0 is the first fallback while the primary's place is empty. */
export const isPrimarySlot = ({ primary }: ModelRoleView, slot: RoleSlot): boolean =>
  slot === "empty primary" || (slot === 0 && primary !== null);

/** An entry that names no connection stands for its model on every connection. */
const standsFor = (entry: ModelRoleChoice, option: BackupOption) =>
  entry.credentialId === undefined
    ? backupChoiceKey(entry) === backupChoiceKey(option)
    : modelRoleChoiceKey(entry) === modelRoleChoiceKey(option);

/** The key of the picker's row that has the check mark for this entry. */
export const pickerKeyOf = (entry: ModelRoleChoice, options: readonly BackupOption[]): string =>
  modelRoleChoiceKey(options.find((option) => standsFor(entry, option)) ?? entry);

export function slotChoices(
  settings: ModelRoleView,
  slot: RoleSlot,
  options: readonly BackupOption[],
): ModelChoice[] {
  const taken = slot === "add" ? roleList(settings) : [];
  return options
    .filter((option) => !taken.some((entry) => standsFor(entry, option)))
    .map((option) => ({
      key: modelRoleChoiceKey(option),
      label: withConnectionName(option.label, option.connectionName),
      modelLabel: option.label,
      providerLabel: option.connectionName,
      provider: option.provider,
      modelId: option.modelId,
    }));
}

/** The change that puts a model into a slot, and takes it out of any other. */
export function slotChange(
  settings: ModelRoleView,
  slot: RoleSlot,
  { provider, modelId, credentialId }: BackupOption,
): ModelRoleUpdate {
  const picked = { provider, modelId, ...(credentialId !== undefined && { credentialId }) };
  const isOther = (entry: ModelRoleChoice) =>
    modelRoleChoiceKey(entry) !== modelRoleChoiceKey(picked);
  // Another device has added it since the choices were shown, maybe as the primary.
  if (slot === "add" && !roleList(settings).every(isOther)) return { backups: settings.backups };
  if (isPrimarySlot(settings, slot)) {
    return { primary: picked, backups: settings.backups.filter(isOther) };
  }
  const list = roleList(settings).flatMap((entry, index) =>
    index === slot ? [picked] : isOther(entry) ? [entry] : [],
  );
  return modelRoleListPatch(settings, slot === "add" ? [...list, picked] : list);
}
