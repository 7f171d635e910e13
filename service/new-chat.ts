/*
 * Builds the full rows of new bots and groups from fixed defaults and the few fields that differ
 * for each chat. Nothing is stored here, so the caller has to save the row.
 */
import { randomUUID } from "node:crypto";
import { BOT_COLORS } from "#contract/bot-colors.ts";
import type { BotRow, GroupRow } from "./chats.ts";

/**
 * The defaults leave these fields out by type, so a default can't stand in for a missing id or
 * name.
 */
type OwnField = "createdAt" | "id" | "name" | "position" | "spaceId" | "threadId";

export const groupDefaults: Omit<GroupRow, OwnField | "botIds"> = {
  pinned: false,
  sectionId: null,
  archivedAt: null,
};

/**
 * The spread in newBot is shallow, so its rows share this one disabledBuiltinTools array. Replace
 * the array in a row, don't push to it.
 */
export const botDefaults: Omit<BotRow, OwnField> = {
  ...groupDefaults,
  title: "",
  description: "",
  instructions: "",
  color: BOT_COLORS[0],
  avatarSet: "library",
  notifyOnFinish: true,
  parentBotId: null,
  memoryScope: null,
  computerMode: "team",
  voiceId: null,
  autoSpeak: false,
  modelProvider: null,
  modelId: null,
  thinkingLevel: null,
  teamChatAmbientEnabled: false,
  teamChatRules: "",
  fleetManagement: false,
  disabledBuiltinTools: [],
  webhookConfigured: false,
  spawnKey: null,
};

const newChat = (spaceId: string, name: string): Pick<BotRow, OwnField> => ({
  id: randomUUID(),
  spaceId,
  name,
  threadId: randomUUID(),
  // The time puts a new chat behind all that are there. The next reorder numbers them anew.
  position: Date.now(),
  createdAt: new Date().toISOString(),
});

export const newBot = (spaceId: string, name: string): BotRow => ({
  ...botDefaults,
  ...newChat(spaceId, name),
});

export const newGroup = (spaceId: string, name: string, botIds: string[]): GroupRow => ({
  ...groupDefaults,
  ...newChat(spaceId, name),
  botIds,
});
