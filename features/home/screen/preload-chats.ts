import { GroupSeats } from "#features/thread/header/later-group-seats.tsx";
import { ChatTitleLabel } from "#features/thread/header/later-title-label.tsx";
import { LaterThread } from "#features/thread/route/later-thread.tsx";
import { dateLocaleForUi } from "#i18n/locale.ts";
import { atRest } from "#platform/runtime/at-rest.ts";
import { dateFormat } from "#shared/runs/format-date.ts";
import { LaterOrganizeSheet } from "../organize/later-organize-sheet.tsx";
import { LaterSearchSheet } from "../search/later-search-sheet.tsx";

/** Most people open a chat first. Its code comes as soon as the first screen has been drawn. */
export async function preloadChats() {
  await atRest(1500);
  await Promise.all([LaterThread, GroupSeats, ChatTitleLabel].map(({ preload }) => preload()));
  // A chat writes dates between its messages, and the first format of a start is slow to make.
  dateFormat(dateLocaleForUi(), {});
  // Search has to be ready at once, and finds chats without the server.
  await atRest(1500);
  await Promise.all([LaterSearchSheet.preload(), LaterOrganizeSheet.preload()]);
}
