import type { AvailabilityKind, SpaceAvailability } from "#contract/work/skills.ts";
import type { User } from "../sign-in/auth.ts";
import { notFound, type Procedures, type Service } from "../context.ts";
import type { Store } from "../store.ts";

const availabilities = (store: Store) =>
  store.table<{ id: string; chosen: SpaceAvailability }>("availability");

/** The spaces that the user has chosen for an item; undefined while they have chosen none. */
export const availabilityOf = (store: Store, user: User, kind: AvailabilityKind, id: string) =>
  availabilities(store).get(`${user.id}/${kind}/${id}`)?.chosen;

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
        return availabilities(store).save({ id: `${user.id}/${kind}/${id}`, chosen }).chosen;
      },
    },
  }) satisfies Procedures;
