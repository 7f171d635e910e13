import type { GroupMember } from "#contract/bots/member.ts";
import type { Translate } from "#i18n/t.ts";
import { memberName } from "#shared/composer/group-targets.ts";

interface SpeakersOfThread {
  /** Of a thread with one bot, whose name is the thread's. */
  botId?: string | undefined;
  displayName: string;
  members?: readonly GroupMember[] | undefined;
  /** All of the space: whoever has left the group still speaks in it. */
  mentionBots: readonly { id: string; name: string }[];
}

export function speakerName(
  { botId, displayName, members, mentionBots }: SpeakersOfThread,
  speakerId: string | null | undefined,
  t: Translate,
): string {
  const known = mentionBots.find(({ id }) => id === speakerId)?.name;
  const isOwnBot = botId !== undefined && (speakerId ?? botId) === botId;
  return known || memberName(members, speakerId) || (isOwnBot && displayName) || t("Bot");
}
