import { z } from "zod";
import { ComputerModeSchema } from "../bots/bot.ts";
import { Id, SandboxKind } from "../primitives.ts";

/** In this order; a recovery has nothing to save. */
export const COMPUTER_UPDATE_STAGES = [
  "preparing",
  "saving",
  "recreating",
  "restoring",
  "reconnecting",
] as const;

/** A job that rebuilds a bot's computer. */
export const ComputerUpdateSchema = z.object({
  canReleaseReservation: z.boolean().optional(),
  /** "recover" brings back the last saved workspace instead of saving it first. */
  action: z.enum(["update", "recover"]),
  id: Id,
  botId: Id,
  /** The bot's. */
  name: z.string(),
  mode: ComputerModeSchema,
  status: z.enum(["queued", "running", "interrupted", "completed", "failed"]),
  stage: z.enum(COMPUTER_UPDATE_STAGES),
});
export type ComputerUpdate = z.infer<typeof ComputerUpdateSchema>;

export const ComputerStatusSchema = z.object({
  /** The user's own, while they drive the screen. */
  controlSessionId: z.string().nullish(),
  controlExpiresAt: z.string().nullish(),
  botId: Id,
  mode: ComputerModeSchema,
  kind: SandboxKind,
  state: z.enum(["stopped", "booting", "running", "suspended", "error"]),
  controlHolder: z.enum(["bot", "user", "none"]),
  controlBotId: Id.nullable(),
  /** A bot asks the user to take over. */
  takeoverRequested: z.boolean(),
  screenAvailable: z.boolean(),
  screenWidth: z.int().min(1),
  screenHeight: z.int().min(1),
  homeRevision: z.string().nullable(),
  /** Another bot that uses the computer now. */
  busyBotName: z.string().nullable(),
  busyBotId: Id.nullish(),
  takeoverPausesRun: z.boolean(),
  canUpdate: z.boolean(),
  terminalAvailable: z.boolean(),
});
export type ComputerStatus = z.infer<typeof ComputerStatusSchema>;

export const ComputerTakeoverGrantSchema = z.object({
  controlSessionId: z.string(),
  controlExpiresAt: z.string(),
});
export type ComputerTakeoverGrant = z.infer<typeof ComputerTakeoverGrantSchema>;

const grantTimes = {
  issuedAt: z.string().optional(),
  expiresAt: z.string().optional(),
  /** From then on a fresh address should be fetched. */
  renewAfter: z.string().optional(),
};

/** What the address of a screen allows. */
export const ScreenConnectionSchema = z.object({
  botId: Id,
  mode: z.enum(["view", "control"]),
  controlSessionId: z.string().nullable(),
  ...grantTimes,
});
export type ScreenConnection = z.infer<typeof ScreenConnectionSchema>;

/** A screen that starts without input and is switched to control and back by signals. */
export const ArmedScreenSchema = z.object({ url: z.string(), ...grantTimes });
export type ArmedScreen = z.infer<typeof ArmedScreenSchema>;

/** Whether the user did what the bot asked for, or declines to. */
export const ComputerReleaseReasonSchema = z.enum(["done", "skipped"]);
export type ComputerReleaseReason = z.infer<typeof ComputerReleaseReasonSchema>;
