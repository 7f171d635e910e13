import { randomUUID } from "node:crypto";
import { BOT_COLORS } from "#contract/bot-colors.ts";
import type { BotRow } from "./chats.ts";

export function newChat(spaceId: string, name: string) {
  return {
    id: randomUUID(),
    spaceId,
    name,
    threadId: randomUUID(),
    pinned: false,
    // The time puts a new chat behind all that are there. The next reorder numbers them anew.
    position: Date.now(),
    sectionId: null,
    archivedAt: null,
    createdAt: new Date().toISOString(),
  };
}

export function newBot(spaceId: string, name: string): BotRow {
  return {
    ...newChat(spaceId, name),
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
}
