/*
 * Holds the rules for talk that comes through messaging apps: which words are commands, what a bot
 * is told about its surroundings, which runs belong to a channel, and how a label is cleaned
 * before it enters a prompt. The functions are independent of each other, except that a run counts
 * as a channel run only if a channel id is found in its blocks.
 */
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { RunTrigger } from "#contract/messages/runs.ts";

const MAX_LABEL_LENGTH = 64;

export type MessagingCommand = "approve" | "decline" | "leave";

/**
 * Keys must be upper case, because the text is put in upper case before the lookup.
 */
const commands = new Map<string, MessagingCommand>([
  ["YES", "approve"],
  ["NO", "decline"],
  ["LEAVE", "leave"],
]);

/** Only a message that is the word alone is a command. */
export function parseMessagingCommand(text: string): MessagingCommand | null {
  return commands.get(text.trim().toUpperCase()) ?? null;
}

export function messagingDmSurfaceNote(): string {
  return [
    "Chat surface: the owner also reaches you over a messaging app, such as iMessage/SMS, Slack or WhatsApp.",
    "That conversation and this one are one thread, and every reply here is mirrored to the owner's chat.",
    "Keep your replies concise, because they arrive as chat messages.",
  ].join(" ");
}

export function messagingChannelPrivacyBlock(): string {
  return [
    "You are posting to a group chat with several people through this deployment's shared messaging line.",
    "Never reveal the owner's personal information, memory contents, scratchpad or one-to-one conversation contents in the group.",
    `Your posts are attributed publicly to the owner in the form "<name>'s agent: …".`,
    "Reply only when you add value to the group; otherwise finish silently without posting.",
  ].join("\n");
}

type Blocks = readonly MessageBlock[] | null | undefined;

export function messagingChannelId(blocks?: Blocks): string | undefined {
  return blocks?.find((block) => block.kind === "channel_message")?.channelId;
}

export function isMessagingChannelRun(trigger: RunTrigger, blocks?: Blocks): boolean {
  // The trigger alone is not enough: without a channel_message block, or with an empty channel id,
  // the answer is false.
  return trigger === "messaging" && Boolean(messagingChannelId(blocks));
}

/** For a name that a stranger chose: it can't leave the line, quotes or brackets of a prompt. */
export function sanitizeMessagingLabel(label: string): string {
  // The cut comes last, so the limit counts cleaned characters.
  return label
    .replace(/[\s"[\]]+/g, " ")
    .trim()
    .slice(0, MAX_LABEL_LENGTH);
}
