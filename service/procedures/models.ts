/*
 * Serves the model catalogue, a user's connections to providers, and the choice of model for each
 * role. Catalogue answers come from the example models, filtered by what a role supports.
 * Connections and roles are read and written through the shared model settings. Calls that concern
 * roles first make sure the expected account is still the one signed in.
 */
import { ORPCError } from "@orpc/server";
import { modelSupportsRole } from "#contract/models/roles.ts";
import { type Context, ok, type Procedures, refuse, type Service } from "../context.ts";
import { checkedBaseUrl, checkKey, connect, toCredential } from "../models/connect.ts";
import { compatibleServerModels, exampleModels } from "../models/example-models.ts";
import { modelSettings } from "../models/model-settings.ts";

/**
 * Guards against a page that was loaded under another account. A caller that names no expected
 * user skips the check.
 */
function checkUser({ user }: Context, expectedUserId: string | undefined) {
  if (expectedUserId === undefined || expectedUserId === user.id) return;
  throw new ORPCError("CONFLICT", { message: "Another account is signed in." });
}

/** The catalogue, the connections and the roles. */
export function modelProcedures(service: Service) {
  const models = modelSettings(service);
  return {
    models: {
      list: () => exampleModels.filter((model) => modelSupportsRole(model, "main")),
      forRole: ({ input }) => exampleModels.filter((model) => modelSupportsRole(model, input.role)),
      credentials: ({ context }) =>
        models.connections(context).map((each) => toCredential(models, context, each)),
      connect: ({ input, context }) => connect(models, context, input),
      disconnect({ input: { provider, credentialId }, context }) {
        // With a credentialId only that connection goes; without one, all connections of the
        // provider do. Given two for the same provider, the id removes one and leaves the other.
        models.saveConnections(context, (last) =>
          last.filter((each) =>
            credentialId ? each.id !== credentialId : each.provider !== provider,
          ),
        );
        return ok;
      },
      /** Asks nobody: an address with "offline" in it is out of reach, one with "empty" has no models. */
      probeOpenAiCompatible({ input }) {
        // The address is checked first, and the tests below read the checked form and not the raw
        // input.
        const baseUrl = checkedBaseUrl(input.baseUrl);
        if (baseUrl.includes("offline")) refuse("Could not reach this model server");
        checkKey(input.apiKey);
        return { models: baseUrl.includes("empty") ? [] : compatibleServerModels };
      },
      role({ input, context }) {
        checkUser(context, input.expectedUserId);
        return models.role(context, input.role, input.scope);
      },
      setRole({ input: { role, scope, expectedUserId, ...change }, context }) {
        checkUser(context, expectedUserId);
        // The main choice and the backups are looked up before the role is saved. The result isn't
        // used: the call serves as a check, and a choice without a credentialId needs none.
        for (const choice of [change.primary, ...(change.backups ?? [])]) {
          if (choice?.credentialId) models.findConnection(context, choice.credentialId);
        }
        return models.setRole(context, role, scope, change);
      },
    },
  } satisfies Procedures;
}
