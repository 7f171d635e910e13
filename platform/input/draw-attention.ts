import { announce } from "#platform/input/announce.ts";

/** Leads those who can't see it to something that has just come up. `text` is its label. */
export const drawAttention = (_control: unknown, text: string): void => announce(text);
