/*
 * Loads the bots that can join a group and holds the rules for filtering them, finding them by id
 * and judging a group's size. Archived bots are dropped while loading, so the lists built from it
 * never offer them.
 */
import { rpc } from "#client/api/rpc.ts";
import type { Bot } from "#contract/bots/bot.ts";
import { GROUP_MEMBER_MAX, GROUP_MEMBER_MIN } from "#contract/bots/groups.ts";
import type { Translate } from "#i18n/t.ts";

export type CandidateBot = Pick<Bot, "id" | "name" | "title" | "color" | "avatarSet" | "status">;

/** The bots of the selected space that can be members of a group. */
export async function loadCandidateBots(signal: AbortSignal): Promise<CandidateBot[]> {
  const bots = await rpc("bots/list", {}, { signal });
  return bots.filter(({ archivedAt }) => !archivedAt);
}

/**
 * A blank filter trims to "", which every text includes, so all bots match.
 */
export function botsMatching(bots: readonly CandidateBot[], filter: string): CandidateBot[] {
  const wanted = filter.trim().toLowerCase();
  return bots.filter(({ name, title }) =>
    [name, title].some((text) => text.toLowerCase().includes(wanted)),
  );
}

/** In the order of the ids. */
export const botsWithIds = (bots: readonly CandidateBot[], ids: readonly string[]) =>
  ids.flatMap((id) => bots.find((bot) => bot.id === id) ?? []);

/**
 * Both limits are allowed sizes; only the count is judged.
 */
export const isGroupSize = ({ length }: readonly string[]): boolean =>
  length >= GROUP_MEMBER_MIN && length <= GROUP_MEMBER_MAX;

export const groupSizeHint = (t: Translate): string =>
  t("Pick {min}–{max}", { min: GROUP_MEMBER_MIN, max: GROUP_MEMBER_MAX });
