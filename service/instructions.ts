import { randomUUID } from "node:crypto";
import type { BotRow } from "./chats.ts";

const KEPT_VERSIONS = 20;

/** The bot with other instructions. Those that it had become the first entry of its history. */
export function withInstructions(bot: BotRow, instructions: string, reason: string): BotRow {
  if (instructions === bot.instructions) return bot;
  const createdAt = new Date().toISOString();
  const replaced = { id: randomUUID(), instructions: bot.instructions, reason, createdAt };
  const instructionHistory = [replaced, ...(bot.instructionHistory ?? [])].slice(0, KEPT_VERSIONS);
  return { ...bot, instructions, instructionHistory };
}
