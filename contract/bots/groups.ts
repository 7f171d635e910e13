import { z } from "zod";
import { Id } from "../primitives.ts";
import { GROUP_NAME_MAX_LENGTH, SECTION_NAME_MAX_LENGTH } from "../text-limits.ts";
import { DistinctBotIds } from "./bot-inputs.ts";
import { GroupMemberSchema } from "./member.ts";

export const GROUP_MEMBER_MIN = 2;
export const GROUP_MEMBER_MAX = 10;

/** A chat of the user with several bots. */
export const GroupSchema = z.object({
  id: Id,
  spaceId: Id,
  name: z.string(),
  pinned: z.boolean(),
  position: z.int().min(0).optional(),
  sectionId: Id.nullable(),
  archivedAt: z.string().nullable(),
  members: z.array(GroupMemberSchema),
  threadId: Id,
  preview: z.string(),
  unread: z.boolean(),
  updatedAt: z.string(),
  createdAt: z.string(),
});
export type Group = z.infer<typeof GroupSchema>;

const name = z.string().trim().min(1).max(GROUP_NAME_MAX_LENGTH);
const members = DistinctBotIds.min(GROUP_MEMBER_MIN).max(GROUP_MEMBER_MAX);

export const CreateGroupInput = z.object({ name, botIds: members });
export type CreateGroupInput = z.infer<typeof CreateGroupInput>;

/** What is absent stays as it is. */
export const UpdateGroupInput = z.object({
  groupId: Id,
  name: name.optional(),
  botIds: members.optional(),
  /** The members that were edited, so that a change made meanwhile is noticed. */
  expectedBotIds: z.array(Id).max(GROUP_MEMBER_MAX).optional(),
  pinned: z.boolean().optional(),
  sectionId: Id.nullish(),
});
export type UpdateGroupInput = z.infer<typeof UpdateGroupInput>;

export const BotSectionName = z.string().trim().min(1).max(SECTION_NAME_MAX_LENGTH);
export type BotSectionName = z.infer<typeof BotSectionName>;

/** A named section of a space's roster of chats. */
export const BotSectionSchema = z.object({
  id: Id,
  name: z.string(),
  position: z.int().min(0),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type BotSection = z.infer<typeof BotSectionSchema>;

export const RosterChatRefSchema = z.object({ kind: z.enum(["bot", "group"]), id: Id });
export type RosterChatRef = z.infer<typeof RosterChatRefSchema>;

function areDistinct(chats: RosterChatRef[]): boolean {
  return new Set(chats.map(({ kind, id }) => `${kind}:${id}`)).size === chats.length;
}

export const ReorderChatsInput = z.object({
  /** In their new order; a chat's place becomes its position. */
  chats: z.array(RosterChatRefSchema).min(1).refine(areDistinct, "chats must be distinct"),
  /** The chat that the user moved, with what changed besides its place. */
  moved: RosterChatRefSchema.extend({
    pinned: z.boolean().optional(),
    sectionId: Id.nullish(),
  }).optional(),
});
export type ReorderChatsInput = z.infer<typeof ReorderChatsInput>;

/** The name of a group for which the user gives none. */
export function defaultGroupName(botNames: readonly string[]): string {
  const start = botNames.join(", ").trim().slice(0, GROUP_NAME_MAX_LENGTH);
  return start.replace(/[\uD800-\uDBFF]$/, "").trim();
}
