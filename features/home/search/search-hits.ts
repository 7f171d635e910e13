/*
 * Turns one search hit into what the sheet shows and where a tap leads: a label for its kind, a
 * route with its params, and a preview in plain text. The functions keep no state and work from
 * the hit's own fields, without looking up the bot or group.
 */
import type { SearchHit } from "#contract/account/search.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { plainTextFromMarkdown } from "#shared/text/plain-text.ts";

interface ChatParams {
  name: string;
  messageId?: string;
}

export type SearchDestination =
  | { pathname: "/thread"; params: ChatParams & { botId: string } }
  | { pathname: "/group-thread"; params: ChatParams & { groupId: string } }
  | { pathname: "/routine"; params: { botId?: string; botName?: string; routineId: string } };

/** Nothing for a kind that only a newer server knows. */
export function searchKindLabel(
  { kind, groupId }: Pick<SearchHit, "kind" | "groupId">,
  t: Translate = translate,
): string | undefined {
  const labels: Partial<Record<string, string>> = {
    conversation: groupId ? t("Group") : t("Bot"),
    message: t("Message"),
    file: t("File"),
    link: t("Link"),
    routine: t("Routine"),
  };
  return labels[kind];
}

/**
 * A conversation hit stands for the chat as a whole, so it opens without a message to go to.
 */
export const searchHitMessageId = ({ kind, messageId }: SearchHit): string | undefined =>
  kind === "conversation" ? undefined : messageId;

export function mobileSearchDestination(hit: SearchHit): SearchDestination {
  const { botId, botName, groupId, groupName, routineId, title } = hit;
  // Comes first, so a hit with both a routine and a chat opens the routine.
  if (routineId) return { pathname: "/routine", params: { botId, botName, routineId } };
  const messageId = searchHitMessageId(hit);
  // Spread into the params below, so that without a message the key is absent instead of
  // undefined.
  const place = messageId ? { messageId } : {};
  return groupId
    ? { pathname: "/group-thread", params: { groupId, name: groupName ?? title, ...place } }
    : { pathname: "/thread", params: { botId: botId ?? "", name: botName ?? title, ...place } };
}

/** A snippet is cut out of its message, often in the middle of a picture's data. */
export const searchHitPreview = (snippet: string): string =>
  plainTextFromMarkdown(
    snippet.replace(/!\[[^\]]*\]\(data:[^)]*$/i, " ").replace(/\bdata:[^)\s,]*,[^\s)]*/gi, " "),
  );

export function searchHitRowPreview({ groupName, botName, snippet }: SearchHit): string {
  // An empty name or preview is dropped together with the colon. `??` passes over null and
  // undefined only, so an empty group name isn't replaced by the bot's.
  return [groupName ?? botName, searchHitPreview(snippet)].filter(Boolean).join(": ");
}
