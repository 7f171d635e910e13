import { createListeners } from "#shared/state/listeners.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";

/** For a chat that was chosen in the inbox beside it while it is open: it goes to its newest end. */
export const chosenChats = createListeners<[chat: ThreadTarget]>();
