import { ok, type Procedures, type Service } from "../context.ts";

export const account = ({ managed }: Service) =>
  ({
    health: () => ({ ok: true, version: "local" }),
    me({ context: { user, space } }) {
      return {
        userId: user.id,
        email: user.email,
        name: user.name,
        spaceId: space.id,
        ticketBoardEnabled: false,
        phoneCallsEnabled: false,
        navLinks: [],
        isDeploymentOwner: false,
        needsModel: false,
        defaultProvider: null,
        defaultModel: null,
        hostCredentialProvider: null,
        hostCredentialSource: null,
        computerHost: null,
        canChooseHostComputer: false,
        sandboxProvider: "fake",
        mcpStdioEnabled: false,
        commercialMode: managed,
        avatarStyle: "organic",
      };
    },
    analytics: { screen: () => ok },
  }) satisfies Procedures;
