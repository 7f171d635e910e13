import { notFound, type Procedures, type Service } from "../context.ts";
import { availabilities } from "../integrations/availability.ts";

/** What a space has of its own, and in which spaces the account's items can be used. */
export const spaceSettings = ({ store, chats, scopes }: Service) =>
  ({
    spaceSettings: {
      overrides: ({ context }) => scopes.overridesOf(context),
      setOverride: ({ input, context }) =>
        scopes.setOverride(context, input.setting, input.enabled),
    },
    availability: {
      set({ input: { kind, id, ...chosen }, context: { user } }) {
        if (!chosen.spaceIds.every((each) => chats.findSpace(user, each))) notFound("This space");
        return availabilities(store).choose(user, kind, id, chosen);
      },
    },
  }) satisfies Procedures;
