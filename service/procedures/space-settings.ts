import type { Procedures, Service } from "../context.ts";

export const spaceSettings = ({ scopes }: Service) =>
  ({
    spaceSettings: {
      overrides: ({ context }) => scopes.overridesOf(context),
      setOverride: ({ input, context }) =>
        scopes.setOverride(context, input.setting, input.enabled),
    },
  }) satisfies Procedures;
