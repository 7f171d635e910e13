/*
 * Answers what the app asks about the signed-in person, and takes in the sign-up survey. Much of
 * the me answer is fixed, while the person, the space, the model and the survey flag come from the
 * context and the store.
 */
import type { SignupSurvey } from "#contract/account/signup-survey.ts";
import { ok, type Procedures, type Service } from "../context.ts";
import { modelSettings } from "../models/model-settings.ts";

export function account(service: Service) {
  const { store, managed } = service;
  const models = modelSettings(service);
  const surveys = store.table<{ id: string; answers: SignupSurvey }>("surveys");
  return {
    health: () => ({ ok: true, version: "local" }),
    me({ context }) {
      const { user, space } = context;
      // This can write as well as read: for a newcomer it leads to connections, which stores the
      // first connection and its main role. Without a model the answer has needsModel true and
      // null defaults.
      const model = models.mainModel(context);
      return {
        userId: user.id,
        email: user.email,
        name: user.name,
        spaceId: space.id,
        ticketBoardEnabled: false,
        phoneCallsEnabled: false,
        navLinks: [],
        isDeploymentOwner: false,
        needsModel: !model,
        defaultProvider: model?.provider ?? null,
        defaultModel: model?.modelId ?? null,
        hostCredentialProvider: null,
        hostCredentialSource: null,
        computerHost: null,
        canChooseHostComputer: false,
        sandboxProvider: "fake",
        mcpStdioEnabled: false,
        commercialMode: managed,
        needsSignupSurvey: managed && !surveys.get(user.id),
        paymentWalletProvider: { id: "example", name: "Example Wallet" },
        avatarStyle: "organic",
      };
    },
    onboarding: {
      // Saved under the person's id, which is where me looks to decide whether a managed server
      // still needs the survey.
      signupSurvey({ input, context }) {
        surveys.save({ id: context.user.id, answers: input });
        return ok;
      },
    },
    // This server counts nobody's screens, and sends no notifications.
    analytics: { screen: () => ok },
    notifications: { registerPush: () => ok, unregisterPush: () => ok },
  } satisfies Procedures;
}
