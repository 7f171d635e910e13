/*
 * Defines what a client may send to create, update or reorder bots, and prepares the texts of a
 * new bot. Creation fills absent fields with defaults, whereas an update has none, so that absent
 * fields stay recognisable as unchanged. The schemas refuse texts that are too long;
 * normalizeCreateBotProfile cuts them instead.
 */
import { z } from "zod";
import { BotAvatarSetSchema, BotAvatarValueSchema } from "../avatar.ts";
import { Id } from "../primitives.ts";
import {
  BOT_DESCRIPTION_MAX_LENGTH,
  BOT_INSTRUCTIONS_MAX_LENGTH,
  BOT_NAME_MAX_LENGTH,
  BOT_TITLE_MAX_LENGTH,
  TEAM_CHAT_RULES_MAX_LENGTH,
} from "../text-limits.ts";
import { ComputerModeSchema, MemoryScopeSchema, ThinkingLevelSchema } from "./bot.ts";
import { DisabledBuiltinToolsSchema } from "./built-in-tools.ts";

/**
 * Trimming runs before the length checks, so a name of blanks alone fails the minimum of one.
 * Creation and update share this rule.
 */
const name = z.string().trim().min(1).max(BOT_NAME_MAX_LENGTH);

export const CreateBotInput = z.object({
  name,
  title: z.string().max(BOT_TITLE_MAX_LENGTH).default(""),
  description: z.string().max(BOT_DESCRIPTION_MAX_LENGTH).default(""),
  instructions: z.string().max(BOT_INSTRUCTIONS_MAX_LENGTH).default(""),
  notifyOnFinish: z.boolean().default(true),
  fleetManagement: z.boolean().optional(),
  color: BotAvatarValueSchema.optional(),
  avatarSet: BotAvatarSetSchema.optional(),
  /** A family of shapes that the client suggests for the avatar. */
  avatarFamily: z.int().min(0).max(9).optional(),
  computerMode: ComputerModeSchema.default("team"),
  spawnKey: z.string().trim().min(1).max(120).optional(),
});
/**
 * Inferred from the parsed result: fields with a default, such as title, are required in this type
 * although the input may omit them.
 */
export type CreateBotInput = z.infer<typeof CreateBotInput>;

type ModelChoice = { modelProvider?: string | null; modelId?: string | null };

/**
 * Accepts a pair that is wholly set, wholly absent or wholly null. "p" with null fails, and so
 * does undefined with null, because the strict comparison tells leaving alone from clearing.
 */
function isWholeModelChoice({ modelProvider, modelId }: ModelChoice): boolean {
  if (modelProvider && modelId) return true;
  // Reached when at least one side is empty or missing; the second condition keeps two empty
  // strings from passing as equal.
  return modelProvider === modelId && modelProvider !== "";
}

/** What is absent stays as it is; null clears it. */
export const UpdateBotInput = z
  .object({
    botId: Id,
    name: name.optional(),
    title: z.string().trim().max(BOT_TITLE_MAX_LENGTH).optional(),
    description: z.string().trim().max(BOT_DESCRIPTION_MAX_LENGTH).optional(),
    instructions: z.string().trim().max(BOT_INSTRUCTIONS_MAX_LENGTH).optional(),
    /** The instructions that were edited, so that a change made meanwhile is noticed. */
    expectedInstructions: z.string().max(BOT_INSTRUCTIONS_MAX_LENGTH).optional(),
    selfUpdateInstructions: z.boolean().optional(),
    notifyOnFinish: z.boolean().optional(),
    color: BotAvatarValueSchema.optional(),
    avatarSet: BotAvatarSetSchema.optional(),
    pinned: z.boolean().optional(),
    memoryScope: MemoryScopeSchema.nullish(),
    sectionId: Id.nullish(),
    voiceId: z.string().max(120).nullish(),
    autoSpeak: z.boolean().optional(),
    modelProvider: z.string().trim().min(1).max(80).nullish(),
    modelId: z.string().trim().min(1).max(200).nullish(),
    thinkingLevel: ThinkingLevelSchema.nullish(),
    teamChatAmbientEnabled: z.boolean().optional(),
    teamChatRules: z.string().max(TEAM_CHAT_RULES_MAX_LENGTH).optional(),
    crossSpaceCommunication: z.boolean().optional(),
    fleetManagement: z.boolean().optional(),
    disabledBuiltinTools: DisabledBuiltinToolsSchema.optional(),
  })
  .refine(isWholeModelChoice, {
    path: ["modelId"],
    message: "Model provider and model id must both be set or both cleared",
  });
export type UpdateBotInput = z.infer<typeof UpdateBotInput>;

/**
 * A set drops repeats, so ["a", "a"] has size 1 against length 2 and is refused. An empty list
 * passes here.
 */
export const DistinctBotIds = z
  .array(Id)
  .refine((ids) => new Set(ids).size === ids.length, "botIds must be distinct");

/**
 * Adds the minimum of one that the shared list leaves open.
 */
export const ReorderBotsInput = z.object({ botIds: DistinctBotIds.min(1) });
export type ReorderBotsInput = z.infer<typeof ReorderBotsInput>;

type BotProfile = { name: string; title: string; description: string };

/** A new bot's instructions start as its description, of which they may keep more. */
export function normalizeCreateBotProfile(profile: BotProfile) {
  // Trimmed once before both cuts, so that leading blanks use up neither limit. A text of 25,000
  // characters gives a description of 4,000 and instructions of 20,000, both starting alike.
  const description = profile.description.trim();
  return {
    name: profile.name.trim().slice(0, BOT_NAME_MAX_LENGTH),
    title: profile.title.trim().slice(0, BOT_TITLE_MAX_LENGTH),
    description: description.slice(0, BOT_DESCRIPTION_MAX_LENGTH),
    instructions: description.slice(0, BOT_INSTRUCTIONS_MAX_LENGTH),
  };
}
