/*
 * Groups the chats of a space into named sections and sets their order. A section is made around a
 * chat, and removing it sets its chats free without deleting them. Placement is stored on the bot
 * or group itself, so changes to it go through move, which writes to the table that fits the kind.
 * Since move checks no space, handlers verify the ids before they call it.
 */
import { randomUUID } from "node:crypto";
import type { RosterChatRef } from "#contract/bots/groups.ts";
import type { BotRow } from "../chats.ts";
import {
  checkSection,
  type Context,
  notFound,
  ok,
  type Procedures,
  type Service,
  threadFor,
} from "../context.ts";

/**
 * Only the fields that are present get written, so a move can change the section and leave
 * position and pin alone.
 */
type Place = Partial<Pick<BotRow, "pinned" | "position" | "sectionId">>;

/** The sections of the chat list, and the order of its chats. */
export function sections(service: Service) {
  const { store, chats } = service;

  // A section of another space is reported like a missing one.
  function findSection({ space }: Context, id: string) {
    const section = chats.sections.get(id);
    return section?.spaceId === space.id ? section : notFound("This section");
  }

  // An id that isn't in its table is passed over without an error.
  function move({ kind, id }: RosterChatRef, place: Place) {
    const bot = kind === "bot" ? chats.bots.get(id) : undefined;
    if (bot) chats.bots.save({ ...bot, ...place });
    const group = kind === "group" ? chats.groups.get(id) : undefined;
    if (group) chats.groups.save({ ...group, ...place });
  }

  /** Archived chats leave the section too. Returns how many chats it held. */
  function release(kind: RosterChatRef["kind"], sectionId: string) {
    // Reads the whole table and not the chats listed for a space.
    const all = kind === "bot" ? chats.bots.list() : chats.groups.list();
    const inside = all.filter((chat) => chat.sectionId === sectionId);
    for (const { id } of inside) move({ kind, id }, { sectionId: null });
    return inside.length;
  }

  return {
    botSections: {
      list: ({ context }) => chats.inSpace(context.space.id).botSections,
      create({ input: { name, ...target }, context }) {
        // The chat is resolved before the section is saved, so an unknown target leaves no empty
        // section behind.
        const { groupId, botIds } = threadFor(service, context, target);
        // The new section goes to the end: after one at position 4 it gets 5, and the first of a
        // space gets 0.
        const last = chats.inSpace(context.space.id).botSections.at(-1);
        const now = new Date().toISOString();
        return store.together(() => {
          const section = chats.sections.save({
            id: randomUUID(),
            spaceId: context.space.id,
            name,
            position: last ? last.position + 1 : 0,
            createdAt: now,
            updatedAt: now,
          });
          // A thread with a group stands for that group; otherwise its first bot is the chat to
          // move.
          const chat: RosterChatRef = groupId
            ? { kind: "group", id: groupId }
            : { kind: "bot", id: botIds[0]! };
          move(chat, { sectionId: section.id });
          return section;
        });
      },
      update({ input: { sectionId, name }, context }) {
        const updatedAt = new Date().toISOString();
        return chats.sections.save({ ...findSection(context, sectionId), name, updatedAt });
      },
      remove({ input, context }) {
        const { id } = findSection(context, input.sectionId);
        return store.together(() => {
          chats.sections.remove(id);
          return { id, releasedBots: release("bot", id), releasedGroups: release("group", id) };
        });
      },
      reorderChats({ input: { chats: order, moved }, context }) {
        // All is checked before anything is written: the tables in memory know no rollback.
        for (const { kind, id } of moved ? [...order, moved] : order) {
          // Called for its refusal only; the thread it returns isn't used.
          threadFor(service, context, kind === "bot" ? { botId: id } : { groupId: id });
        }
        checkSection(service, context, moved?.sectionId);
        store.together(() => {
          // Positions are the indexes in the given order, from 0 up, so a repeated chat ends with
          // its last index.
          for (const [position, chat] of order.entries()) move(chat, { position });
          if (!moved) return;
          const { kind, id, ...place } = moved;
          // Runs after the numbering, so a position given with the moved chat overrides the one
          // from the order.
          move({ kind, id }, place);
        });
        return ok;
      },
    },
  } satisfies Procedures;
}
