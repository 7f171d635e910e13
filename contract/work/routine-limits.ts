/** The most bots in one question for the routines that can be mentioned. */
export const ROUTINE_MENTION_BATCH_MAX = 100;
export const ROUTINE_HISTORY_FIRST_PAGE_SIZE = 5;
export const ROUTINE_HISTORY_PAGE_SIZE = 20;
