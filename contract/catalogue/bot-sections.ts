import { oc } from "@orpc/contract";
import { z } from "zod";
import { BotSectionName, BotSectionSchema, ReorderChatsInput } from "../bots/groups.ts";
import { Id } from "../primitives.ts";
import { ChatTargetInput, Ok } from "./targets.ts";

const Removed = z.object({
  id: Id,
  releasedBots: z.int().min(0),
  releasedGroups: z.int().min(0),
});

/** The named sections of the chat list, and the order of the chats in it. */
export const botSections = {
  list: oc.output(z.array(BotSectionSchema)),
  /** A section is made around one chat. */
  create: oc.input(ChatTargetInput.extend({ name: BotSectionName })).output(BotSectionSchema),
  update: oc.input(z.object({ sectionId: Id, name: BotSectionName })).output(BotSectionSchema),
  reorderChats: oc.input(ReorderChatsInput).output(Ok),
  remove: oc.input(z.object({ sectionId: Id })).output(Removed),
};
