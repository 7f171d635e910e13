import { createContext, useContext } from "react";

/** Rows of a narrow pane have less room around them, and no tag. */
export const CompactRowsContext = createContext(false);

/** The bot or group whose chat is open beside the inbox. */
export const SelectedChatContext = createContext<string | null>(null);

export function useIsOpenChat(chatId: string | undefined): boolean {
  const openId = useContext(SelectedChatContext);
  return chatId !== undefined && chatId === openId;
}

/** Names a chat's row or tile in the page, so that the focus finds it where it has moved. */
export const chatElementId = (chatId: string): string => `chat-${chatId}`;

/** How the open chat's button says so: the second property is for browsers. */
export const openChatState = (isOpen: boolean): object =>
  isOpen ? { accessibilityState: { selected: true }, "aria-current": "true" } : {};
