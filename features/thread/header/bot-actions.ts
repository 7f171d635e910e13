import { router } from "expo-router";
import { archiveChat, clearChat } from "#client/chats/chat-operations.ts";
import { showFailure } from "#client/errors/show-failure.ts";
import { t, type Translate } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import { confirmDeleteBot } from "#ui/saving/delete-chat.ts";

export interface BotAction {
  text: string;
  destructive?: boolean;
  onPress: () => void;
}

export interface BotActionsOptions {
  botId: string | undefined;
  name: string;
  readOnly: boolean;
  /** The server has emptied the thread. */
  onCleared: () => void;
  /** Whether this chat is still the one on screen. */
  isOpen: () => boolean;
}

export function botActions(
  { botId, name, readOnly, onCleared, isOpen }: BotActionsOptions,
  translate: Translate,
): BotAction[] {
  const id = botId ?? "";
  const named = { botId: id, name };
  const leave = () => leaveRemovedChat(isOpen);
  const actions: BotAction[] = [
    {
      text: translate("Profile"),
      onPress: () => openInOwnSpace({ pathname: "/bot-profile", params: named }),
    },
    {
      text: translate("Chat settings"),
      onPress: () => openInOwnSpace({ pathname: "/bot-settings", params: { botId: id } }),
    },
    {
      text: translate("Clear conversation"),
      destructive: true,
      onPress: () => confirmClear(id, onCleared),
    },
    { text: translate("Archive"), onPress: () => void archiveBot(id, leave) },
    {
      text: translate("Delete…"),
      destructive: true,
      onPress: () => confirmDeleteBot({ id, name: name || t("Bot") }, leave),
    },
  ];
  if (readOnly || !botId) return actions;
  const openComputer = () => openInOwnSpace({ pathname: "/computer", params: named });
  return [{ text: translate("Open computer"), onPress: openComputer }, ...actions];
}

function confirmClear(botId: string, onCleared: () => void) {
  showAlert(
    t("Clear conversation?"),
    t(
      "This removes every message and stops current work. The bot, computer, memory, and routines are kept.",
    ),
    [
      { text: t("Cancel"), style: "cancel" },
      { text: t("Clear"), style: "destructive", onPress: () => void clear(botId, onCleared) },
    ],
  );
}

async function clear(botId: string, onCleared: () => void) {
  if (!botId) return;
  try {
    await clearChat(botId);
  } catch (error) {
    showFailure(t("Could not clear conversation"), error);
    return;
  }
  onCleared();
}

async function archiveBot(botId: string, onArchived: () => void) {
  try {
    await archiveChat("bot", { id: botId });
  } catch (error) {
    showFailure(t("Could not archive bot"), error);
    return;
  }
  onArchived();
}

/** The answer may come when the person has opened another chat, which then stays. */
function leaveRemovedChat(isOpen: () => boolean) {
  if (isOpen()) router.dismissTo("/");
}
