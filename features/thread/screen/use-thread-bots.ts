import { useNavigation } from "expo-router";
import type { NavigationProp, ParamListBase } from "expo-router/react-navigation";
import { useCallback, useEffect, useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import type { Group } from "#contract/bots/groups.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { useLatest } from "#ui/hooks/use-latest.ts";
import type { Cell } from "../history/types.ts";
import { createRoster, type RosterBot } from "./roster.ts";

export interface ThreadBotsOptions extends ThreadTarget {
  /** The route's title. */
  name: string | undefined;
  /** The bot whose chat the screen shows now. */
  activeBotId: Cell<string | undefined>;
}

export interface ThreadBots {
  /** Stays the same list until something changes that chats show of their bots. */
  mentionBots: RosterBot[];
  /** For what was begun some time ago and needs the bots of now. */
  mentionBotsRef: Cell<RosterBot[]>;
  mentionGroups: Group[];
  /** Never fails. Stays the same function while the screen shows the same chat. */
  refreshMentionBots: () => Promise<void>;
}

/** The bots and groups of the space that the chat belongs to. */
export function useThreadBots(options: ThreadBotsOptions): ThreadBots {
  const { botId, groupId, name, activeBotId } = options;
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const [mentionBots, setMentionBots] = useState<RosterBot[]>([]);
  const [mentionGroups, setMentionGroups] = useState<Group[]>([]);
  const [roster] = useState(() => createRoster(setMentionBots));
  const routeName = useLatest(name);

  const refreshMentionBots = useCallback(async () => {
    if (!(botId ?? groupId)) return;
    const bots = await roster.load(() => activeBotId.current === botId);
    const current = bots?.find(({ id }) => id === botId)?.name;
    // The bot was given another name, perhaps on another device.
    if (current && current !== routeName()) navigation.setParams({ name: current });
  }, [botId, groupId, activeBotId, roster, routeName, navigation]);

  useEffect(() => {
    let isOver = false;
    rpc("groups/list").then(
      (groups) => !isOver && setMentionGroups(groups),
      () => !isOver && setMentionGroups([]),
    );
    return () => {
      isOver = true;
    };
  }, [botId, groupId]);

  return { mentionBots, mentionBotsRef: roster.bots, mentionGroups, refreshMentionBots };
}
