import type { AvailabilityKind, SpaceAvailability } from "#contract/work/skills.ts";
import type { Context } from "../context.ts";
import type { Store } from "../store.ts";
import { availabilities } from "./availability.ts";

export interface AccountItem {
  id: string;
  userId: string;
  /** Where it was added. */
  spaceId: string;
  /** The plugin that brought it. It is available wherever that is, and goes with it. */
  installId?: string | null | undefined;
}

/** Installs, tool servers and skills belong to an account, and are available in some of its spaces. */
export function accountItems<Row extends AccountItem>(store: Store, kind: AvailabilityKind) {
  const table = store.table<Row>(`account-${kind}`);
  const chosenSpaces = availabilities(store);

  function availability({ user }: Context, { id, installId, spaceId }: Row): SpaceAvailability {
    const chosen = chosenSpaces.of(user, installId ? "install" : kind, installId ?? id);
    return chosen ?? { allSpaces: true, spaceIds: [spaceId] };
  }

  return {
    ...table,
    /** Those that the caller can use in their space. */
    listFor: (context: Context) =>
      table
        .list()
        .filter(({ userId }) => userId === context.user.id)
        .map((row) => ({ ...row, availability: availability(context, row) }))
        .filter(({ availability: at }) => at.allSpaces || at.spaceIds.includes(context.space.id)),
    removeOfInstall(installId: string) {
      for (const row of table.list()) if (row.installId === installId) table.remove(row.id);
    },
  };
}

/** Who adds an item, and in which space. */
export type ItemOwner = Record<"user" | "space", { id: string }>;

export function newAccountItem({ user, space }: ItemOwner) {
  const createdAt = new Date().toISOString();
  const id = crypto.randomUUID();
  return { id, userId: user.id, spaceId: space.id, createdAt, updatedAt: createdAt };
}
