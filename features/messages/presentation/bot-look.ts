import type { KnownBot, MessageBubbleProps } from "../types.ts";

/** How a bot is drawn: as the roster says, else as the group does. */
export function botLook(
  bots: readonly KnownBot[],
  members: MessageBubbleProps["members"],
  botId: string,
): Partial<Pick<KnownBot, "color" | "avatarSet">> {
  const bot = bots.find(({ id }) => id === botId);
  const member = members?.find((each) => each.botId === botId);
  return {
    color: bot?.color ?? member?.color,
    avatarSet: bot?.avatarSet ?? member?.avatarSet,
  };
}
