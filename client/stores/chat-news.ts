import { createListeners } from "#shared/state/listeners.ts";

const news = createListeners();
/** Something has changed that lists of chats show too: a message, a read mark, a chat, a space. */
export const onChatNews = news.subscribe;
export const notifyChatNews = news.notify;
