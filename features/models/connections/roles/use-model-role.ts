import { useEffect, useState, useSyncExternalStore } from "react";
import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc, type RpcOptions } from "#client/api/rpc.ts";
import { errorText } from "#client/errors/error-text.ts";
import { noteSession } from "#client/session/note-session.ts";
import { currentApiBase } from "#client/session/server.ts";
import { connectedBackupOptions } from "#contract/models/backups.ts";
import type { ModelCredential } from "#contract/models/connections.ts";
import type { ModelRole, ModelRoleUpdate, ModelRoleView } from "#contract/models/roles.ts";
import type { SettingsScope } from "#contract/primitives.ts";
import { useI18n } from "#i18n/t.ts";
import { createModelRoleSettings } from "#shared/models/role-settings.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import type { ModelFlows } from "../model-flows.ts";
import type { ProviderEntry } from "../providers.ts";

export interface RoleOwner {
  userId: string;
  /** The space whose header the calls carry, also in the account's scope. */
  spaceId: string;
  scope: SettingsScope;
  modelRole: ModelRole;
}

export interface ModelRoleSettingsProps
  extends RoleOwner, Pick<ModelFlows, "openPicker" | "pickerRoute" | "connectRoute" | "onManage"> {
  title: string;
  /** The title of the primary's place while it is empty. */
  defaultLabel: string;
  credentials: readonly ModelCredential[];
  /** Those that are not connected yet. */
  providers: readonly ProviderEntry[];
  /** The main role's primary was changed. */
  onChanged?: () => void;
  /** The models have arrived, or failed to. */
  onSettled?: () => void;
}

export type ModelRoleState = ReturnType<typeof useModelRole>;

export const roleOwnerKey = ({ userId, spaceId, scope, modelRole }: RoleOwner): string =>
  JSON.stringify([currentApiBase(), userId, spaceId, scope, modelRole]);

/** All calls go to the server, person and space of this moment, also a save that has to wait. */
function openRole(owner: RoleOwner, onSaveFailure: (failure: unknown) => void) {
  const { spaceId, scope, modelRole: role, userId: expectedUserId } = owner;
  const context = captureApiRequestContext(spaceId);
  context.catch(() => {}); // each call reports it

  // The store shows a failure's message as it is, and has a text of its own for an empty one.
  const ask = <Answer>(call: (options: RpcOptions) => Promise<Answer>) =>
    context
      .then((requestContext) => call({ requestContext }))
      .catch((cause: unknown) => Promise.reject(new Error(errorText(cause, ""), { cause })));

  const target = { role, expectedUserId };
  return {
    loadCredentials: () => ask((options) => rpc("models/credentials", {}, options)),
    store: createModelRoleSettings(
      {
        load: () => ask((options) => rpc("models/role", { ...target, scope }, options)),
        catalog: () => ask((options) => rpc("models/forRole", target, options)),
        save(change) {
          const isSameSession = noteSession();
          return ask((options) =>
            rpc("models/setRole", { ...target, ...change, scope }, options),
          ).catch((failure: unknown) => {
            if (isSameSession()) onSaveFailure(failure);
            throw failure;
          });
        },
      },
      roleOwnerKey(owner),
    ),
  };
}

/** One role's models. It stays with its first owner: give the component `roleOwnerKey` as its key. */
export function useModelRole(props: ModelRoleSettingsProps) {
  const { modelRole, credentials, onChanged } = props;
  const { t } = useI18n();
  // The store shows a failure here; whoever has left is told in an alert.
  const { tell } = useAction();
  const tellUnsaved = (failure: unknown) => tell(failure, { fallback: t("Could not save models") });
  const [{ store, loadCredentials }] = useState(() => openRole(props, tellUnsaved));
  const snapshot = useSyncExternalStore(store.subscribe, store.snapshot);

  // Each refresh of the screen brings a new list, but only other connections change the role.
  const connections = JSON.stringify(credentials);
  useEffect(() => void store.load(), [store, connections]);

  async function save(change: (settings: ModelRoleView) => ModelRoleUpdate): Promise<void> {
    const isSameSession = noteSession();
    let update: ModelRoleUpdate | undefined;
    await store.save((settings) => {
      update = change(settings);
      return update;
    });
    // The load that it waited for has failed.
    if (!update && isSameSession()) tellUnsaved(new Error(store.snapshot().error ?? ""));
    if (modelRole === "main" && update?.primary !== undefined) onChanged?.();
  }

  const options = connectedBackupOptions(snapshot.catalog, credentials);
  return { ...props, ...snapshot, options, store, loadCredentials, save };
}
