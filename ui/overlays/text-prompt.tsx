import { useSyncExternalStore } from "react";
import { createStore } from "#shared/state/store.ts";
import type { TextPrompt } from "../controls/prompt-dialog.tsx";
import { later, Nothing } from "../frame/later.tsx";

export type { TextPrompt };

const open = createStore<{ prompt: TextPrompt; key: number } | null>(null);
let lastKey = 0;

/** Asks for a name. Android has no prompt of its own, so the name dialog stands in everywhere. */
export const promptText = (prompt: TextPrompt): void => open.set({ prompt, key: ++lastKey });

export const closeTextPrompt = () => open.set(null);

const PromptDialog = later(
  async () => (await import("../controls/prompt-dialog.tsx")).PromptDialog,
  Nothing,
);

/** Stands once in the root layout, above every screen. */
export function TextPromptHost() {
  const shown = useSyncExternalStore(open.subscribe, open.read);
  return shown && <PromptDialog key={shown.key} {...shown.prompt} onClose={closeTextPrompt} />;
}
