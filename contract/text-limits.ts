/*
 * How long the texts may be that people type. Screens use these too, and some of those are in the
 * start-up script: so no schema stands here.
 */

export const BOT_NAME_MAX_LENGTH = 80;
/** A bot's title is the short label under its name. */
export const BOT_TITLE_MAX_LENGTH = 500;
export const BOT_DESCRIPTION_MAX_LENGTH = 4000;
export const BOT_INSTRUCTIONS_MAX_LENGTH = 20_000;
export const TEAM_CHAT_RULES_MAX_LENGTH = 4000;

export const GROUP_NAME_MAX_LENGTH = 80;
/** Of a section of the inbox. */
export const SECTION_NAME_MAX_LENGTH = 60;
export const SPACE_NAME_MAX_LENGTH = 60;

/** Of what people search their chats for. */
export const SEARCH_TEXT_MAX_LENGTH = 200;

/** Of an item of a bot's open work. */
export const SCRATCHPAD_TITLE_MAX_LENGTH = 200;
export const SCRATCHPAD_NOTES_MAX_LENGTH = 4000;

/** Of the `displayName` that a user gives to a connection. */
export const CONNECTION_LABEL_MAX_LENGTH = 80;
/** Of a tool server, an API or a plugin that is installed by its address. */
export const CAPABILITY_NAME_MAX_LENGTH = 120;
export const CAPABILITY_SOURCE_MAX_LENGTH = 2048;

export const MODEL_HEADER_NAME_MAX_LENGTH = 256;
export const MODEL_HEADER_VALUE_MAX_LENGTH = 1024;
export const SPEECH_MODEL_MAX_LENGTH = 64;

export const SIGNUP_SURVEY_REASON_MAX_LENGTH = 2000;
export const SIGNUP_SURVEY_SOURCE_MAX_LENGTH = 500;
