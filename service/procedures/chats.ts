/*
 * Reads and changes the bots and groups of the caller's space, and tells open chats about changes
 * that they show. An operation first finds its row, through botFor or findGroup, then checks what
 * the request refers to, and only then saves, so a refused request leaves the stored row as it
 * was. Edits may carry the value they began from, and a mismatch with the stored one ends in a
 * conflict instead of overwriting another person's work. Archiving only sets a time on the row,
 * while removing deletes it.
 */
import { ORPCError } from "@orpc/server";
import type { ProductEventType } from "#contract/messages/events.ts";
import { threadsOfBot } from "../bot-cards.ts";
import {
  botFor,
  checkSection,
  type Context,
  notFound,
  ok,
  type Procedures,
  type Service,
} from "../context.ts";
import { withInstructions } from "../instructions.ts";
import { newBot, newGroup } from "../new-chat.ts";

const INSTRUCTIONS_CHANGED = "The instructions were changed meanwhile";

const now = () => new Date().toISOString();

/** Refuses an edit that began from another value than the stored one. */
function checkUnchanged(expected: string | undefined, stored: string, message: string) {
  // A request without an expected value skips the check, so the last writer wins there.
  if (expected !== undefined && expected !== stored) throw new ORPCError("CONFLICT", { message });
}

/** The bots and groups of a space. */
export function chatList(service: Service) {
  const { chats, threads } = service;

  // A group of another space looks the same as one that doesn't exist.
  const findGroup = ({ space }: Context, id: string) => {
    const group = chats.groups.get(id);
    return group?.spaceId === space.id ? group : notFound("This group");
  };

  /** Makes a change, and tells it to all who have a chat with the bot open. */
  function changeBot<Result>(
    context: Context,
    botId: string,
    type: ProductEventType,
    change: () => Result,
  ): Result {
    // Collected before the change, because after a removal the bot is no longer there to look its
    // chats up by. The events follow the change, so whoever reads again on hearing one gets the
    // new state.
    const open = threadsOfBot(service, context, botId);
    const result = change();
    for (const thread of open) threads.emit(thread, type, {}, { botId });
    return result;
  }

  return {
    bots: {
      list: ({ context: { user, space } }) =>
        chats.inSpace(space.id).bots.map((bot) => chats.toBot(bot, user)),
      listArchived: ({ context: { user, space } }) =>
        chats.bots
          .list()
          .filter((bot) => bot.spaceId === space.id && bot.archivedAt !== null)
          .map((bot) => chats.toBot(bot, user)),
      get: ({ input, context }) => chats.toBot(botFor(service, context, input.botId), context.user),
      // avatarFamily is taken out and not stored. The rest of the profile overrides the defaults
      // of newBot.
      create({ input: { avatarFamily, ...profile }, context: { user, space } }) {
        const bot = chats.bots.save({ ...newBot(space.id, profile.name), ...profile });
        return chats.toBot(bot, user);
      },
      update({ input: { botId, instructions, expectedInstructions, ...changes }, context }) {
        const bot = botFor(service, context, botId);
        checkSection(service, context, changes.sectionId);
        checkUnchanged(expectedInstructions, bot.instructions, INSTRUCTIONS_CHANGED);
        const edited = withInstructions(bot, instructions ?? bot.instructions, "Edited");
        // The instructions were split off from the changes, so this spread can't undo what
        // withInstructions made.
        const save = () => chats.bots.save({ ...edited, ...changes });
        return chats.toBot(changeBot(context, botId, "bot.updated", save), context.user);
      },
      restoreInstructions({ input: { botId, versionId, expectedInstructions }, context }) {
        const bot = botFor(service, context, botId);
        // A bot may have no history yet, which is answered like an unknown version.
        const { instructions } =
          bot.instructionHistory?.find(({ id }) => id === versionId) ?? notFound("This version");
        checkUnchanged(expectedInstructions, bot.instructions, INSTRUCTIONS_CHANGED);
        // Goes through withInstructions as an edit does, so it is recorded under the label
        // "Restored".
        const restored = chats.bots.save(withInstructions(bot, instructions, "Restored"));
        return chats.toBot(restored, context.user);
      },
      archive({ input, context }) {
        chats.bots.save({ ...botFor(service, context, input.botId), archivedAt: now() });
        return ok;
      },
      restore({ input, context }) {
        chats.bots.save({ ...botFor(service, context, input.botId), archivedAt: null });
        return ok;
      },
      remove({ input, context }) {
        const { id } = botFor(service, context, input.botId);
        // The id is taken out first, since the row is gone by the time the event is sent.
        changeBot(context, id, "bot.deleted", () => chats.bots.remove(id));
        return ok;
      },
    },
    groups: {
      list: ({ context: { user, space } }) =>
        chats.inSpace(space.id).groups.map((group) => chats.toGroup(group, user)),
      listArchived: ({ context: { user, space } }) =>
        chats.groups
          .list()
          .filter((group) => group.spaceId === space.id && group.archivedAt !== null)
          .map((group) => chats.toGroup(group, user)),
      create({ input: { name, botIds }, context }) {
        // One bot that botFor doesn't accept stops the whole creation before anything is saved.
        for (const id of botIds) botFor(service, context, id);
        const group = chats.groups.save(newGroup(context.space.id, name, botIds));
        return chats.toGroup(group, context.user);
      },
      update({ input: { groupId, expectedBotIds, ...changes }, context }) {
        const group = findGroup(context, groupId);
        checkSection(service, context, changes.sectionId);
        // A request that leaves the members alone has no botIds, and then nothing is checked here.
        for (const id of changes.botIds ?? []) botFor(service, context, id);
        // Bots that no longer exist are left out of the comparison. With b1, b2, b3 stored and b2
        // removed, the client must expect "b1,b3". Order counts too: "b3,b1" is a conflict.
        const members = group.botIds.filter((id) => chats.bots.get(id));
        checkUnchanged(
          expectedBotIds?.join(),
          members.join(),
          "The members were changed meanwhile",
        );
        // The given botIds replace the stored list as a whole, so the client sends the complete
        // membership.
        const changed = chats.groups.save({ ...group, ...changes });
        threads.emit(chats.threadOf(changed), "group.updated", {});
        return chats.toGroup(changed, context.user);
      },
      archive({ input, context }) {
        chats.groups.save({ ...findGroup(context, input.groupId), archivedAt: now() });
        return ok;
      },
      restore({ input, context }) {
        chats.groups.save({ ...findGroup(context, input.groupId), archivedAt: null });
        return ok;
      },
      remove({ input, context }) {
        // Kept in a variable because the event after the removal still needs the group to work out
        // its thread.
        const group = findGroup(context, input.groupId);
        chats.groups.remove(group.id);
        threads.emit(chats.threadOf(group), "group.updated", {});
        return ok;
      },
    },
  } satisfies Procedures;
}
