/** From this width on the inbox stands beside the chat, and what is a whole page on a phone is a dialog. */
export const WIDE_WINDOW = 600;
