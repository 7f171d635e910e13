import { createListeners } from "#shared/state/listeners.ts";

const answers = new Map<string, unknown>();
const { subscribe, notify } = createListeners<[name: string]>();

/**
 * What screens showed when they were last open, by name and in memory only. A screen that opens with
 * it stands there at once, and can ask the server meanwhile.
 */
export const lastAnswers = {
  has: (name: string) => answers.has(name),
  get: (name: string) => answers.get(name),
  set(name: string, answer: unknown) {
    answers.set(name, answer);
    notify(name);
  },
  subscribe,
};

export const clearLastAnswers = (): void => answers.clear();
