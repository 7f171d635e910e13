/*
 * Draws a candidate bot's avatar, turning its raw status into a run status.
 */
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { runStatusOf } from "#shared/runs/run-status.ts";
import { FALLBACK_COLOR } from "../rows/inbox-avatar.tsx";
import type { CandidateBot } from "./candidate-bots.ts";

interface CandidateAvatarProps {
  bot: Pick<CandidateBot, "id" | "color" | "avatarSet"> & { status?: string | undefined };
  size: number;
}

/**
 * `||` and not `??`, so that an empty color gets the fallback too.
 */
export const CandidateAvatar = ({ bot, size }: CandidateAvatarProps) => (
  <BotAvatar
    color={bot.color || FALLBACK_COLOR}
    avatarSet={bot.avatarSet}
    identity={bot.id}
    size={size}
    status={runStatusOf(bot.status)}
  />
);
