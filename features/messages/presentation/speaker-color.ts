import type { GroupMember } from "#contract/bots/member.ts";
import { botNameColor } from "#shared/avatars/bot-colors.ts";
import type { KnownBot } from "../types.ts";

/** A bot's name has the same colour everywhere, also when its own isn't known. */
export function speakerColorFor(
  bots: readonly Pick<KnownBot, "id" | "color">[],
  members: readonly Pick<GroupMember, "botId" | "color">[] | undefined,
  botId: string | undefined,
  background?: string,
): string | undefined {
  if (!botId) return undefined;
  const known =
    bots.find(({ id }) => id === botId) ?? members?.find((member) => member.botId === botId);
  return botNameColor(botId, known?.color, background);
}
