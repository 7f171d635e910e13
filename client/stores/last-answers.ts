import { registerSessionDiskCache } from "../session/session.ts";

/**
 * What screens showed when they were last open, by name and in memory only. A screen that opens with
 * it stands there at once, and can ask the server meanwhile.
 */
export const lastAnswers = new Map<string, unknown>();

registerSessionDiskCache(() => lastAnswers.clear());
