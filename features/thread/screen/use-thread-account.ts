import { useEffect, useState, useSyncExternalStore } from "react";
import { rpc } from "#client/api/rpc.ts";
import { isManagedService, subscribeKnownMe } from "#client/session/known-me.ts";
import type { Me } from "#contract/account/me.ts";
import type { AgentSkillCatalogEntry } from "#contract/work/skills.ts";
import { atRest } from "#platform/runtime/at-rest.ts";

export interface ThreadAccount {
  /** Unknown until the server has said. */
  needsModel: boolean | undefined;
  /** The server is the managed service, which has a few things of its own. */
  managed: boolean;
  /** Holds the limit for attachments. */
  uploadConfig: Me | undefined;
  agentSkills: readonly AgentSkillCatalogEntry[];
}

/**
 * What the screen wants to know of the person's account. It asks once the messages stand there, and
 * without an answer it does without.
 */
export function useThreadAccount(focused: boolean): ThreadAccount {
  const managed = useSyncExternalStore(subscribeKnownMe, isManagedService);
  const [me, setMe] = useState<Me>();
  const [agentSkills, setAgentSkills] = useState<readonly AgentSkillCatalogEntry[]>([]);
  useEffect(() => {
    if (!focused) return undefined;
    let isOver = false;
    atRest(0)
      .then(async () => (isOver ? undefined : rpc("me")))
      .then((answer) => !isOver && setMe(answer))
      .catch(() => {});
    // With each focus, since a skill may have been written in the settings above this chat.
    atRest(0)
      .then(async () => (isOver ? undefined : rpc("agentSkills/list")))
      .then((skills) => skills && !isOver && setAgentSkills(skills))
      .catch(() => {});
    return () => {
      isOver = true;
    };
  }, [focused]);
  return {
    needsModel: me?.needsModel,
    managed,
    uploadConfig: me,
    agentSkills,
  };
}
