/*
 * Lists, creates, renames and deletes spaces. Renaming and deleting go through findOwn, which
 * tells a space that the user can't find from one that they can find but don't own. Deleting also
 * removes the chats and sections inside, and answers with the space that is active afterwards.
 */
import { ORPCError } from "@orpc/server";
import { type Context, notFound, type Procedures, type Service } from "../context.ts";

export function spaces({ store, chats, threads }: Service) {
  /** What everybody shares belongs to nobody. */
  function findOwn({ user }: Context, id: string) {
    const space = chats.findSpace(user, id) ?? notFound("This space");
    if (space.ownerId === user.id) return space;
    throw new ORPCError("FORBIDDEN", { message: "This space isn't yours to change" });
  }

  function removeWithChats(spaceId: string) {
    const isInside = (row: { spaceId?: string | undefined }) => row.spaceId === spaceId;
    for (const table of [chats.bots, chats.groups]) {
      for (const chat of table.list().filter(isInside)) {
        // The thread is cleared while its chat is still at hand in the table. The space itself
        // goes last, after everything that refers to it by id.
        threads.clear(chats.threadOf(chat));
        table.remove(chat.id);
      }
    }
    for (const { id } of chats.sections.list().filter(isInside)) chats.sections.remove(id);
    chats.spaces.remove(spaceId);
  }

  return {
    spaces: {
      list: ({ context: { user, space } }) => chats.navigation(user, space),
      create({ input: { name }, context: { user } }) {
        const space = chats.addSpace(name, user.id);
        const { spaces: all } = chats.navigation(user, space);
        // Answers with the entry from the navigation, so a new space has the same form here as in
        // the list.
        return all.find(({ id }) => id === space.id) ?? notFound("This space");
      },
      rename({ input: { spaceId, name }, context }) {
        return chats.spaces.save({ ...findOwn(context, spaceId), name });
      },
      remove({ input: { spaceId }, context }) {
        const space = findOwn(context, spaceId);
        // Without an id, findSpace gives the user's home space. It can't be deleted, since it is
        // what becomes active when the active space goes.
        const home = chats.findSpace(context.user) ?? notFound("Your own space");
        if (space.id === home.id) {
          throw new ORPCError("CONFLICT", { message: "Your own space can't be deleted" });
        }
        store.together(() => removeWithChats(spaceId));
        return {
          ok: true,
          activeSpaceId: context.space.id === spaceId ? home.id : context.space.id,
        };
      },
    },
  } satisfies Procedures;
}
