/*
 * Builds the list that opens under "@" from bots, groups, routines and connectors. Each source is
 * first mapped to a common option with a name and mostly a subtitle, then the joined list is
 * filtered by what has been typed and cut to the limit. The order of the sources is the order of
 * the list, so a small limit costs the connectors first.
 */
import type { Routine } from "#contract/work/routines.ts";
import { type CronLabels, ENGLISH_CRON_LABELS, formatCron } from "../schedule/schedules.ts";
import { displayName } from "../text/display-names.ts";
import type { ConnectorOption } from "./connector-mentions.ts";
import type { BotMention, ComposerMentionOption } from "./mentions.ts";

export const ENGLISH_MENTION_KIND_LABELS = {
  bot: "Bot",
  group: "Group",
  everyone: "Everyone in this group",
};
export type MentionKindLabels = typeof ENGLISH_MENTION_KIND_LABELS;

const EVERYONE_COLOR = "#85858A";

export interface MentionSources {
  /** What follows "@" so far. */
  query: string;
  includeEveryone: boolean;
  /** The open group isn't offered to itself. */
  currentGroupId?: string | undefined;
  bots: readonly Pick<BotMention, "id" | "name" | "color" | "avatarSet">[];
  groups: readonly { id: string; name: string }[];
  routines: readonly (Pick<Routine, "id" | "name" | "crons" | "botId"> & { botName: string })[];
  connectors: readonly ConnectorOption[];
  cronLabels?: CronLabels;
  labels?: MentionKindLabels;
  /**
   * Without it the list isn't cut, as slice then runs to the end.
   */
  limit?: number;
}

export function buildComposerMentionOptions({
  query,
  includeEveryone,
  currentGroupId,
  cronLabels = ENGLISH_CRON_LABELS,
  labels = ENGLISH_MENTION_KIND_LABELS,
  limit,
  ...sources
}: MentionSources): ComposerMentionOption[] {
  const everyone: ComposerMentionOption = {
    kind: "everyone",
    id: "everyone",
    name: "everyone",
    subtitle: labels.everyone,
    color: EVERYONE_COLOR,
  };
  const bots = sources.bots.map(({ id, name, color, avatarSet }): ComposerMentionOption => {
    const subtitle = labels.bot;
    return { kind: "bot", id, name: displayName(name, "Bot"), subtitle, color, avatarSet };
  });
  const groups = sources.groups
    .filter(({ id }) => id !== currentGroupId)
    .map(({ id, name }): ComposerMentionOption => {
      return { kind: "group", id, name: displayName(name, "Group"), subtitle: labels.group };
    });
  const routines = routineOptions(sources.routines, cronLabels);
  const connectors = sources.connectors.map((connector): ComposerMentionOption => ({
    kind: "connector",
    ...connector,
  }));
  // An empty query matches everything. Otherwise the name has to begin with it: "bot" doesn't find
  // "Research Bot".
  const start = query.trim().toLowerCase();
  // The limit has to come after the filter, or matches further down would be lost to options that
  // don't match.
  return [...(includeEveryone ? [everyone] : []), ...bots, ...groups, ...routines, ...connectors]
    .filter(({ name }) => name.toLowerCase().startsWith(start))
    .slice(0, limit);
}

/** Routines of the same name are told apart by their bots. */
function routineOptions(routines: MentionSources["routines"], cronLabels: CronLabels) {
  // Names are settled before they are counted, so routines are compared by the name that the list
  // shows.
  const named = routines.map((routine) => ({
    ...routine,
    name: displayName(routine.name, "Routine"),
  }));
  // Counted without regard to case: "Report" and "report" make 2, and both then show their bot.
  // All routines count, not just those that match the query, so a subtitle doesn't change while
  // the user types.
  const counts = new Map<string, number>();
  for (const { name } of named) {
    counts.set(name.toLowerCase(), (counts.get(name.toLowerCase()) ?? 0) + 1);
  }
  return named.map(({ id, name, crons, botId, botName }): ComposerMentionOption => {
    const isShared = (counts.get(name.toLowerCase()) ?? 0) > 1;
    const subtitle = routineScheduleSubtitle(crons, isShared ? botName : undefined, cronLabels);
    return { kind: "routine", id, name, botId, subtitle };
  });
}

export function routineScheduleSubtitle(
  crons: readonly string[],
  botName?: string,
  cronLabels: CronLabels = ENGLISH_CRON_LABELS,
): string {
  const schedule = crons.map((cron) => formatCron(cron, cronLabels)).join(", ");
  // Without an owner the schedule stands alone, with no empty brackets.
  const owner = displayName(botName, "");
  return owner ? `${schedule} (${owner})` : schedule;
}
