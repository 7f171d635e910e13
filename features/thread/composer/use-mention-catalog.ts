import { useEffect, useState } from "react";
import { currentSession, type SessionNote } from "#client/session/note-session.ts";
import { useSession } from "#ui/hooks/use-session.ts";
import { loadMentionCatalog, type MentionCatalog } from "./mention-catalog.ts";

interface CatalogState extends MentionCatalog {
  scope: string;
  /** Another one for each time that the catalogue was asked for; null while nobody has. */
  activation: object | null;
  /** Another screen has covered the chat since, where an app or a routine may have changed. */
  isStale: boolean;
}

const empty: MentionCatalog = { routines: [], connectors: [], apps: [] };
const idle = (scope: string): CatalogState => ({
  ...empty,
  scope,
  activation: null,
  isStale: false,
});

const scopeOf = (screenKey: string, { apiBase, sessionGeneration, selectionId }: SessionNote) =>
  JSON.stringify([screenKey, apiBase, sessionGeneration, selectionId]);

export interface ThreadMentionCatalog extends MentionCatalog {
  /** Loads the catalogue, unless that has been done since the chat was last covered. */
  onMentionRequested: () => void;
}

/** It costs many requests, so it loads when something is first mentioned. */
export function useThreadMentionCatalog(
  screenKey: string,
  bots: readonly { id: string; name: string }[],
  focused = true,
): ThreadMentionCatalog {
  const scope = scopeOf(screenKey, useSession());
  const [held, setState] = useState(() => idle(scope));
  if (held.scope !== scope) setState(idle(scope));
  else if (!focused && held.activation && !held.isStale) setState({ ...held, isStale: true });
  const state = held.scope === scope ? held : idle(scope);
  const { activation, routines, connectors, apps } = state;

  useEffect(() => {
    if (!activation) return undefined;
    const change = (next: Partial<CatalogState>) =>
      setState((now) => (now.activation === activation ? { ...now, ...next } : now));
    if (bots.length === 0) {
      change(empty);
      return undefined;
    }
    const controller = new AbortController();
    const { signal } = controller;
    const isCurrent = () => {
      if (!signal.aborted && scopeOf(screenKey, currentSession()) !== scope) {
        controller.abort();
        change(idle(scope));
      }
      return !signal.aborted;
    };
    async function load() {
      const isComplete = await loadMentionCatalog({ bots, signal, isCurrent, take: change });
      // The next mention tries again.
      if (!isComplete && isCurrent()) change({ activation: null });
    }
    void load();
    return () => controller.abort();
  }, [activation, bots, scope, screenKey]);

  return {
    routines,
    connectors,
    apps,
    onMentionRequested: () =>
      setState((now) =>
        now.activation && !now.isStale ? now : { ...now, activation: {}, isStale: false },
      ),
  };
}
