import { createListeners } from "#shared/state/listeners.ts";

const news = createListeners();
/** In an open chat something was written, read or cleared, which lists of chats show too. */
export const onChatNews = news.subscribe;
export const notifyChatNews = news.notify;
