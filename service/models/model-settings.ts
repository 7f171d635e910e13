import { randomUUID } from "node:crypto";
import { ORPCError } from "@orpc/server";
import type { ModelCredential } from "#contract/models/connections.ts";
import type {
  ModelRole,
  ModelRoleChoice,
  ModelRoleSettings,
  ModelRoleUpdate,
} from "#contract/models/roles.ts";
import type { SettingsScope } from "#contract/primitives.ts";
import { MODEL_REQUIRED_SEND_ERROR } from "#shared/runs/send-errors.ts";
import { type Context, notFound, type Service } from "../context.ts";
import { deploymentModel, firstModel } from "./example-models.ts";

/** This server calls no provider, so it stores neither keys nor the values of headers. */
export interface Connection extends Omit<ModelCredential, "isDefault"> {
  /** The key was accepted, but runs fail with it. */
  hasExpiredKey?: boolean;
}

export type ModelSettings = ReturnType<typeof modelSettings>;

/** A person's connections, which all their spaces share, and the models of the two roles. */
export function modelSettings({ store, scopes, managed }: Service) {
  const accounts = store.table<{ id: string; connections: Connection[] }>("model-connections");
  const roles = store.table<ModelRoleSettings & { id: string }>("model-roles");

  /** A newcomer has a connection already, so that the first message gets its reply. */
  function connections({ user }: Context): Connection[] {
    const known = accounts.get(user.id);
    if (known) return known.connections;
    const id = randomUUID();
    const first: Connection = {
      ...firstModel,
      id,
      label: "Example Models",
      hasKey: true,
      authKind: "api_key",
    };
    return store.together(() => {
      const primary = { ...firstModel, credentialId: id };
      roles.save({ id: `${user.id} main`, primary, backups: [] });
      return accounts.save({ id: user.id, connections: [first] }).connections;
    });
  }

  const roleId = (context: Context, name: ModelRole, scope?: SettingsScope) =>
    `${scopes.ownerOf(context, "models", scope)} ${name}`;

  /** A space begins with the account's models. Those of a connection that is gone are left out. */
  function role(context: Context, name: ModelRole, scope?: SettingsScope) {
    const ids = connections(context).map(({ id }) => id);
    const isServed = ({ credentialId }: ModelRoleChoice) =>
      credentialId === undefined || ids.includes(credentialId);
    const saved =
      roles.get(roleId(context, name, scope)) ?? roles.get(roleId(context, name, "account"));
    return {
      primary: saved?.primary && isServed(saved.primary) ? saved.primary : null,
      backups: saved?.backups.filter(isServed) ?? [],
      deploymentPrimary: managed || name === "approval" ? deploymentModel : null,
    };
  }

  /** The model that answers in the caller's space. Any connection will do where none is chosen. */
  function mainModel(context: Context): ModelRoleChoice | undefined {
    const { primary, deploymentPrimary, backups } = role(context, "main");
    const connected = connections(context).flatMap(({ id, provider, modelId }) =>
      modelId ? [{ provider, modelId, credentialId: id }] : [],
    );
    return primary ?? deploymentPrimary ?? backups[0] ?? connected[0];
  }

  return {
    connections,
    role,
    mainModel,
    findConnection: (context: Context, id: string) =>
      connections(context).find((each) => each.id === id) ?? notFound("This connection"),
    saveConnections(context: Context, change: (last: Connection[]) => Connection[]): void {
      accounts.save({ id: context.user.id, connections: change(connections(context)) });
    },
    setRole(
      context: Context,
      name: ModelRole,
      scope: SettingsScope | undefined,
      change: ModelRoleUpdate,
    ) {
      const last = role(context, name, scope);
      const { primary = last.primary, backups = last.backups } = change;
      roles.save({ id: roleId(context, name, scope), primary, backups });
      return role(context, name, scope);
    },
    /** Refuses a message that no model could answer. Else gives the error that its run ends with. */
    checkForRun(context: Context): string | undefined {
      const model = mainModel(context);
      if (!model) throw new ORPCError("BAD_REQUEST", { message: MODEL_REQUIRED_SEND_ERROR });
      const connection = connections(context).find(({ id }) => id === model.credentialId);
      return connection?.hasExpiredKey ? '401: {"error":{"message":"Invalid API key"}}' : undefined;
    },
  };
}
