/*
 * Asks the server for hits once typing pauses, and reports them with a loading flag. Each answer
 * is stored with its query, so that hits of an earlier query don't appear under a new one.
 */
import { useEffect, useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import type { SearchHit } from "#contract/account/search.ts";

const TYPING_PAUSE_MS = 200;
const noHits: SearchHit[] = [];

/** In the selected space. Can fail. */
export async function querySpaceSearch(text: string): Promise<SearchHit[]> {
  const q = text.trim();
  return q === "" ? noHits : (await rpc("search/query", { q })).hits;
}

/** What the server finds for the query as it stands. A failure finds nothing. */
export function useSearch(query: string): { hits: SearchHit[]; loading: boolean } {
  const [answer, setAnswer] = useState<{ query: string; hits?: SearchHit[] }>({ query });
  // Setting state while rendering makes React render again before it shows anything, so old hits
  // vanish in the same update that brings the new query.
  if (answer.query !== query) setAnswer({ query });
  const isEmpty = query.trim() === "";

  useEffect(() => {
    if (isEmpty) return undefined;
    // Clearing the timer can't stop a request already sent. This flag discards its late answer.
    let isCurrent = true;
    async function ask() {
      const hits = await querySpaceSearch(query).catch(() => noHits);
      if (isCurrent) setAnswer({ query, hits: Array.isArray(hits) ? hits : noHits });
    }
    const timer = setTimeout(() => void ask(), TYPING_PAUSE_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [query, isEmpty]);

  return { hits: answer.hits ?? noHits, loading: !isEmpty && answer.hits === undefined };
}
