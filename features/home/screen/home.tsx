import { useEffect, useState } from "react";
import { loadSessionToken } from "#client/session/session.ts";
import { useCollapsedSections } from "../inbox/collapsed-sections.ts";
import { createInboxStore, type InboxStore, useInboxValue } from "../inbox/inbox-store.ts";
import { useInboxUpkeep } from "../inbox/inbox-upkeep.ts";
import { showSavedInbox } from "../inbox/load-inbox.ts";
import type { OnSelectSpace } from "../inbox/space-operations.ts";
import { InboxIndicator } from "./inbox-indicator.tsx";
import { InboxScreen } from "./inbox-screen.tsx";
import { SignInRedirect } from "./sign-in-redirect.tsx";

export interface HomeProps {
  /** Beside the open screen, instead of being one. */
  isEmbedded?: boolean;
  onSelectSpace?: OnSelectSpace;
}

/** The inbox of one session: what was saved of it at once, what the server says after that. */
export function Home({ isEmbedded = false, onSelectSpace }: HomeProps) {
  const [store] = useState(createInboxStore);
  const hasSession = useStart(store);
  const sections = useCollapsedSections(useInboxValue(store, ({ me }) => me?.userId));
  useInboxUpkeep(store, hasSession);

  if (hasSession === undefined || !sections.loaded) return <InboxIndicator />;
  if (!hasSession) return <SignInRedirect />;
  return (
    <InboxScreen
      {...{ store, isEmbedded, onSelectSpace }}
      collapsed={sections.collapsed}
      toggleCollapsed={sections.toggleCollapsed}
    />
  );
}

/** Whether somebody is signed in; nothing until the saved inbox is there too, if there is one. */
function useStart(store: InboxStore): boolean | undefined {
  const [hasSession, setHasSession] = useState<boolean>();
  useEffect(() => {
    void Promise.all([loadSessionToken(), showSavedInbox(store)]).then(([token]) =>
      setHasSession(token !== ""),
    );
  }, [store]);
  return hasSession;
}
