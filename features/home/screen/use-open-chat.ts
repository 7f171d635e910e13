import { router, usePathname } from "expo-router";
import { selectSpace, spaceSelectionSeq } from "#client/session/space.ts";
import { chosenChats } from "#features/thread/history/chosen-chats.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { type ChatToOpen, openChat } from "#ui/frame/open-chat.ts";
import { useLatest } from "#ui/hooks/use-latest.ts";

export type OpenChat = (chat: ChatToOpen) => void;

const chatPaths = ["/thread", "/group-thread"];

/** Beside the inbox one chat takes the place of the other, and whatever else is open closes. */
export function useOpenChat(isEmbedded: boolean): OpenChat {
  const path = useLatest(usePathname());
  return (chat) => {
    const replace = isEmbedded && chatPaths.includes(path());
    if (isEmbedded && !replace && router.canDismiss()) router.dismissAll();
    openChat(chat, { replace });
    if (replace) chosenChats.notify(chat);
  };
}

/** What comes next talks about the selected space. So without that space it doesn't happen. */
export async function openMobileSpace(
  spaceId: string | null | undefined,
  next: () => void,
): Promise<void> {
  const selection = spaceId ? selectSpace(spaceId).catch(() => false) : true;
  const own = spaceSelectionSeq();
  if (await selection) next();
  // Another tap may have come since, which opens a chat of its own.
  else if (spaceSelectionSeq() === own) showAlert(t("Could not switch spaces"), t("Try again."));
}
