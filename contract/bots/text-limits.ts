export const BOT_NAME_MAX_LENGTH = 80;
/** A bot's title is the short label under its name. */
export const BOT_TITLE_MAX_LENGTH = 500;
export const BOT_DESCRIPTION_MAX_LENGTH = 4000;
export const BOT_INSTRUCTIONS_MAX_LENGTH = 20_000;
export const TEAM_CHAT_RULES_MAX_LENGTH = 4000;
