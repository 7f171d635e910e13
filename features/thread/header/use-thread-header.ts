import { useNavigation, useRoute } from "expo-router";
import { useEffectEvent, useLayoutEffect } from "react";
import type { GroupMember } from "#contract/bots/member.ts";
import { useI18n } from "#i18n/t.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { openBotActions, useBotActionsMenu } from "./bot-actions-menu.ts";
import { type BotAction, botActions } from "./bot-actions.ts";
import { chatSettingsRoute } from "./chat-settings-route.ts";
import { publishChatTitle, type TitleBot } from "./chat-titles.ts";
import { restoreHeaderOptions, threadHeaderRight } from "./header-buttons.tsx";
import { threadEdgeOptions } from "./header-clearance.ts";
import { useRestoreBot } from "./use-restore-bot.ts";

export interface ThreadHeaderOptions extends ThreadTarget {
  inGroup: boolean;
  readOnly: boolean;
  /** Never empty for people: "Bot" or "Group" where there is no name. */
  displayName: string;
  titleBot: TitleBot | undefined;
  titleName: string | undefined;
  groupMembers: readonly GroupMember[] | undefined;
  currentBotStatus: string | undefined;
  /** The ids of the bots that are writing, joined by ",". */
  composingBots: string;
  /** Empties the shown thread. */
  onCleared: () => void;
  onCall?: (() => void) | undefined;
}

export interface ThreadHeader {
  botActions: BotAction[];
  botActionsOpen: boolean;
  closeBotActions: () => void;
}

/** Fills the header above the thread, which the stack draws. */
export function useThreadHeader(options: ThreadHeaderOptions): ThreadHeader {
  const { botId, readOnly, displayName, onCleared } = options;
  const { t } = useI18n();
  const navigation = useNavigation();
  const isOpen = () => navigation.isFocused();
  const { key } = useRoute();
  const menu = useBotActionsMenu(key);
  useTitle(options, key);
  useHeaderOptions(options, key);
  return {
    botActions: botActions({ botId, name: displayName, readOnly, onCleared, isOpen }, t),
    botActionsOpen: menu.isOpen && Boolean(botId),
    closeBotActions: menu.close,
  };
}

function useTitle(options: ThreadHeaderOptions, key: string) {
  const { botId, groupId, readOnly, titleBot: bot, titleName: name, groupMembers } = options;
  const { currentBotStatus: status, composingBots } = options;
  const composing = Boolean(botId) && composingBots.split(",").includes(botId ?? "");
  useLayoutEffect(() => {
    const settings = chatSettingsRoute({ groupId, botId, readOnly });
    return publishChatTitle(key, { bot, status, composing, name, members: groupMembers, settings });
  }, [key, botId, groupId, readOnly, bot, status, composing, name, groupMembers]);
}

function useHeaderOptions(options: ThreadHeaderOptions, key: string) {
  const { botId, groupId = "", inGroup, readOnly, displayName, onCall } = options;
  const { t } = useI18n();
  const { foreground } = useMobileTokens();
  const navigation = useNavigation();
  const { isRestoring, restore } = useRestoreBot(botId);
  // The buttons do what the screen says at the moment of the press: setting the options again for
  // every new closure would draw the whole stack with each piece of a reply.
  const onRestore = useEffectEvent(() => void restore());
  const call = useEffectEvent(() => onCall?.());
  const offersCall = onCall !== undefined;
  const hasBot = Boolean(botId);

  useLayoutEffect(() => {
    navigation.setOptions({
      title: displayName || t("Thread"),
      headerTitleAlign: "center",
      ...threadEdgeOptions(),
      ...threadHeaderRight({
        inGroup,
        readOnly,
        hasBot,
        t,
        color: foreground,
        onGroupSettings: () => openInOwnSpace({ pathname: "/group-settings", params: { groupId } }),
        onBotActions: () => openBotActions(key),
        onCall: offersCall ? () => call() : undefined,
      }),
      ...(readOnly && restoreHeaderOptions(t, () => onRestore(), isRestoring)),
    });
  }, [
    navigation,
    key,
    displayName,
    t,
    inGroup,
    readOnly,
    hasBot,
    foreground,
    groupId,
    offersCall,
    isRestoring,
  ]);
}
