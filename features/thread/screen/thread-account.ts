import { useFocusEffect } from "expo-router";
import { useCallback, useEffect, useState } from "react";
import type { Me } from "#contract/account/me.ts";
import type { AgentSkillCatalogEntry } from "#contract/work/skills.ts";
import { rpc } from "#client/api/rpc.ts";

export interface ThreadAccount {
  /** Unknown until the server has said. */
  needsModel: boolean | undefined;
  /** The server is the managed service, which has a few things of its own. */
  managed: boolean;
  agentSkills: readonly AgentSkillCatalogEntry[];
}

/** What the screen wants to know of the person's account. Without an answer it does without. */
export function useThreadAccount(): ThreadAccount {
  const [me, setMe] = useState<Me>();
  const [agentSkills, setAgentSkills] = useState<readonly AgentSkillCatalogEntry[]>([]);
  useFocusEffect(
    useCallback(() => {
      let isOver = false;
      rpc("me").then(
        (answer) => !isOver && setMe(answer),
        () => {},
      );
      return () => {
        isOver = true;
      };
    }, []),
  );
  useEffect(() => {
    rpc("agentSkills/list").then(setAgentSkills, () => {});
  }, []);
  return { needsModel: me?.needsModel, managed: me?.commercialMode ?? false, agentSkills };
}
