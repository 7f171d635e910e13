/*
 * Checks the order in which `speakerName` looks for a name: the space's bots, the group's members,
 * the chat's title for its own bot, and "Bot" last. The translator returns its key, so the last
 * resort reads the same here.
 */
import { expect, test } from "vitest";
import { speakerName } from "./speaker-name.ts";

const mentionBots = [
  { id: "ada", name: "Ada" },
  { id: "left", name: "Nora" },
];
/**
 * The name differs from that in `mentionBots`, which shows which list was used.
 */
const members = [{ botId: "ada", name: "Ada, before", color: "", avatarSet: "organic" as const }];
const group = { displayName: "Weekend", mentionBots, members };
const chat = { ...group, botId: "ada", displayName: "Ada's chat" };

test.each([
  ["a renamed member", group, "ada", "Ada"],
  ["a member that is in no list yet", { ...group, mentionBots: [] }, "ada", "Ada, before"],
  ["a bot that has left the group", group, "left", "Nora"],
  ["a bot that is gone", group, "gone", "Bot"],
  [
    "the bot of a chat that nothing else is known of",
    { ...chat, mentionBots: [], members: [] },
    "ada",
    "Ada's chat",
  ],
  ["a bot that is gone, in another's chat", chat, "gone", "Bot"],
])("%s has its own name", (_who, thread, speaker, name) => {
  expect(speakerName(thread, speaker, (text) => text)).toBe(name);
});
