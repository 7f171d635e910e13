import type { AvailabilityKind, SpaceAvailability } from "#contract/work/skills.ts";
import type { User } from "../sign-in/auth.ts";
import type { Store } from "../store.ts";

const keyOf = (user: User, kind: AvailabilityKind, id: string) => `${user.id}/${kind}/${id}`;

/** In which spaces their users have chosen to have an item. */
export function availabilities(store: Store) {
  const table = store.table<{ id: string; chosen: SpaceAvailability }>("availability");
  return {
    /** Undefined while the user has chosen none. */
    of: (user: User, kind: AvailabilityKind, id: string) =>
      table.get(keyOf(user, kind, id))?.chosen,
    choose: (user: User, kind: AvailabilityKind, id: string, chosen: SpaceAvailability) =>
      table.save({ id: keyOf(user, kind, id), chosen }).chosen,
  };
}
