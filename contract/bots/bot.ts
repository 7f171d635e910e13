import { z } from "zod";
import { BotAvatarSetSchema } from "../avatar.ts";
import { Id } from "../primitives.ts";

export const BOT_COMPUTER_MODES = ["team", "dedicated"] as const;

/** The computer that the bots of a space share, or one of the bot's own. */
export const ComputerModeSchema = z.enum(BOT_COMPUTER_MODES);
export type ComputerMode = z.infer<typeof ComputerModeSchema>;

/** Whether a bot keeps its memories to itself or shares them with the bots of its space. */
export const MemoryScopeSchema = z.enum(["isolated", "shared"]);

/** An account preference. */
export const AvatarStyleSchema = z.enum(["robot", "organic"]);
export type AvatarStyle = z.infer<typeof AvatarStyleSchema>;

/** From the least effort to the most. */
export const ThinkingLevelSchema = z.enum([
  "off",
  "minimal",
  "low",
  "medium",
  "high",
  "xhigh",
  "max",
]);
export type ThinkingLevel = z.infer<typeof ThinkingLevelSchema>;

/** Instructions that a bot had before. */
export const InstructionVersionSchema = z.object({
  id: Id,
  instructions: z.string(),
  /** Why they were replaced. */
  reason: z.string(),
  createdAt: z.string(),
});
export type InstructionVersion = z.infer<typeof InstructionVersionSchema>;

/** A call that the bot is placing to the user and that still rings. */
const IncomingCallSchema = z.object({
  callId: z.string(),
  reason: z.string(),
  opening: z.string(),
  expiresAt: z.string(),
});

export const BotSchema = z.object({
  id: Id,
  spaceId: Id,
  name: z.string(),
  title: z.string(),
  description: z.string(),
  instructions: z.string(),
  /** The bot may change its own instructions. */
  selfUpdateInstructions: z.boolean().optional(),
  instructionHistory: z.array(InstructionVersionSchema).optional(),
  /** The avatar value: a colour, a colour with a shape, or an image. */
  color: z.string(),
  avatarSet: BotAvatarSetSchema.optional(),
  notifyOnFinish: z.boolean(),
  pinned: z.boolean(),
  position: z.int().min(0).optional(),
  sectionId: Id.nullable(),
  archivedAt: z.string().nullable(),
  unread: z.boolean(),
  /** The bot that created this one; null when the user did. */
  parentBotId: Id.nullable(),
  /** Null: the default of the space's memory provider. */
  memoryScope: MemoryScopeSchema.nullable(),
  threadId: Id,
  preview: z.string(),
  /** A `RunStatus`, but a newer server may know more of them. */
  status: z.string(),
  runErrorId: Id.nullable().default(null),
  computerMode: ComputerModeSchema,
  updatedAt: z.string(),
  createdAt: z.string(),
  voiceId: z.string().nullable(),
  autoSpeak: z.boolean(),
  /** Set together with `modelId`; null: the default model. */
  modelProvider: z.string().nullable(),
  modelId: z.string().nullable(),
  thinkingLevel: ThinkingLevelSchema.nullable(),
  /** In team chats the bot listens to every message, not only to those that mention it. */
  teamChatAmbientEnabled: z.boolean(),
  teamChatRules: z.string(),
  crossSpaceCommunication: z.boolean().optional(),
  /** The bot may manage the bots that it creates. */
  fleetManagement: z.boolean().default(false),
  disabledBuiltinTools: z.array(z.string()).default([]),
  webhookConfigured: z.boolean(),
  spawnKey: z.string().nullable(),
  incomingCall: IncomingCallSchema.nullish(),
});
export type Bot = z.infer<typeof BotSchema>;
