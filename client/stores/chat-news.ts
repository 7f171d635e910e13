import { createListeners } from "#shared/state/listeners.ts";

const news = createListeners();
/** A chat was written in, read, cleared or set up anew, which lists of chats show too. */
export const onChatNews = news.subscribe;
export const notifyChatNews = news.notify;
