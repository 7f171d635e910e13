/*
 * Builds the rows of the search sheet from two sources: the chats of the inbox, matched on the
 * device, and the hits of the server. Both take the same SearchRow shape, with texts and
 * destination included, so the list can draw and open them alike. The row key ties the sources
 * together: a conversation hit whose chat is already listed is dropped.
 */
import type { SearchInboxSpace } from "#client/stores/search-inbox.ts";
import type { SearchHit, SearchHitKind } from "#contract/account/search.ts";
import type { SpaceBot, SpaceGroup } from "#contract/bots/spaces.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { dedupeSearchHits, searchHitListKey } from "#shared/roster/search.ts";
import { ROW_PREVIEW_WORDS } from "../rows/bot-row.tsx";
import { filterBots, previewSnippet } from "../rows/row-texts.ts";
import {
  mobileSearchDestination,
  type SearchDestination,
  searchHitRowPreview,
  searchKindLabel,
} from "./search-hits.ts";

export interface SearchRow {
  /**
   * For chats this is `bot-` or `group-` and the id. isListed builds the same strings, so the two
   * forms must change together.
   */
  key: string;
  title: string;
  /** The chat that a hit lies in. Its preview begins with that. */
  chatName?: string | undefined;
  /** Worked out when it is read: of hundreds of rows only a screenful is ever rendered. */
  readonly preview: string;
  label: string | undefined;
  bot?: SpaceBot | undefined;
  group?: SpaceGroup | undefined;
  kind: SearchHitKind;
  /** Is selected before the destination opens. */
  spaceId: string | undefined;
  destination: SearchDestination;
}

/** The chats of all spaces that match, then what the server found beyond them. */
export function searchSheetRows(
  inbox: readonly SearchInboxSpace[],
  query: string,
  hits: readonly SearchHit[],
  t: Translate = translate,
): SearchRow[] {
  const q = query.trim().toLowerCase();
  // Also the list in which hits look up their bot. A hit from an archived bot's chat therefore
  // finds none, and outside a group gets an icon and no space id.
  const bots = inbox.flatMap((space) => space.bots).filter((bot) => !isArchived(bot));
  const groups = inbox.flatMap((space) => space.groups);
  // Bots come before groups. An empty query keeps every group, since any text includes the empty
  // string.
  const chatRows = [
    ...filterBots(bots, q).map((bot) => botRow(bot, t)),
    ...groups
      .filter(({ name, preview }) => `${name} ${preview}`.toLowerCase().includes(q))
      .map((group) => groupRow(group, t)),
  ];
  // Without a query there are only chats, whatever hits are passed in.
  if (q === "") return chatRows;

  // Only conversation hits can be dropped. When Nora's chat is listed, a message or link found in
  // it still gets a row of its own.
  const listed = new Set(chatRows.map(({ key }) => key));
  const isListed = ({ kind, botId, groupId }: SearchHit) =>
    kind === "conversation" && listed.has(groupId ? `group-${groupId}` : `bot-${botId}`);
  const hitRows = dedupeSearchHits(hits)
    .filter((hit) => !isListed(hit))
    .map((hit) => {
      const bot = bots.find(({ id }) => id === hit.botId);
      const group = groups.find(({ id }) => id === hit.groupId);
      return hitRow(hit, { bot, group }, t);
    });
  return [...chatRows, ...hitRows];
}

const isArchived = (bot: SpaceBot) => "archivedAt" in bot && Boolean(bot.archivedAt);

const botRow = (bot: SpaceBot, t: Translate): SearchRow => ({
  key: `bot-${bot.id}`,
  title: bot.name,
  // Spreading or copying a row would run this getter at once and undo the saving. A bot without a
  // last message shows its title, and without that a fixed text.
  get preview() {
    return previewSnippet(bot.preview, ROW_PREVIEW_WORDS, t) || bot.title || t("No messages yet");
  },
  label: t("Bot"),
  bot,
  kind: "conversation",
  spaceId: bot.spaceId,
  destination: { pathname: "/thread", params: { botId: bot.id, name: bot.name } },
});

const groupRow = (group: SpaceGroup, t: Translate): SearchRow => ({
  key: `group-${group.id}`,
  title: group.name,
  // A group without a last message lists its members instead, such as "Ada, Nora".
  get preview() {
    const words = previewSnippet(group.preview, ROW_PREVIEW_WORDS, t);
    return words || group.members.map(({ name }) => name).join(", ");
  },
  label: t("Group"),
  group,
  kind: "conversation",
  spaceId: group.spaceId,
  destination: { pathname: "/group-thread", params: { groupId: group.id, name: group.name } },
});

/**
 * The space id comes from the chat found in the inbox, the group before the bot, and stays
 * undefined when neither is found.
 */
const hitRow = (
  hit: SearchHit,
  { bot, group }: Pick<SearchRow, "bot" | "group">,
  t: Translate,
): SearchRow => ({
  key: searchHitListKey(hit),
  title: hit.title,
  chatName: hit.groupName ?? hit.botName,
  get preview() {
    return searchHitRowPreview(hit);
  },
  label: searchKindLabel(hit, t),
  bot,
  group,
  kind: hit.kind,
  spaceId: group?.spaceId ?? bot?.spaceId,
  destination: mobileSearchDestination(hit),
});
