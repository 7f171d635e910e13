/*
 * Decides which bots of a group get a message. Ids chosen explicitly come first, then members
 * found by name in the text, and the first member steps in when neither yields anyone. The result
 * holds each id once and is empty only if nobody was chosen and the group has no members.
 */
import type { GroupMember } from "#contract/bots/member.ts";
import { findMentions } from "./mention-tokens.ts";

/** Whom a message to a group addresses: those it names, else the first member. */
export function resolveGroupTargetBotIds(message: {
  members: readonly { id: string; name: string }[];
  text: string;
  explicitMentions?: readonly string[];
  /** A bot that is called like a connected app isn't meant by the app's name. */
  appMentionNames?: readonly string[];
}): string[] {
  const { members, text, explicitMentions = [], appMentionNames = [] } = message;
  const appNames = appMentionNames.map((name) => name.trim());
  const names = ["everyone", ...members.map(({ name }) => name.trim()), ...appNames];
  const mentions = findMentions(
    text,
    names.map((name) => ({ name })),
  );
  const found = new Set(mentions.map(({ name }) => name));
  const apps = new Set(appNames.map((name) => name.toLowerCase()));

  // Ids of bots that aren't members are dropped, so they can't keep the first member from stepping
  // in.
  const explicit = explicitMentions.filter((id) => members.some((member) => member.id === id));
  const named = members.filter(({ name }) => {
    const key = name.trim().toLowerCase();
    return found.has("everyone") || (found.has(key) && !apps.has(key));
  });
  const targets = new Set([...explicit, ...named.map(({ id }) => id)]);
  if (targets.size === 0 && members[0]) targets.add(members[0].id);
  return [...targets];
}

export function memberName(
  members: readonly Pick<GroupMember, "botId" | "name">[] | undefined,
  botId: string | null | undefined,
): string | undefined {
  return botId ? members?.find((member) => member.botId === botId)?.name : undefined;
}
