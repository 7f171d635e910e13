import { useState, useSyncExternalStore } from "react";
import { createStore } from "#shared/state/store.ts";
import { NameDialog } from "../controls/name-dialog.tsx";

export interface TextPrompt {
  title: string;
  cancelLabel: string;
  submitLabel: string;
  defaultValue: string;
  onSubmit: (text: string) => void;
}

const open = createStore<{ prompt: TextPrompt; key: number } | null>(null);
let lastKey = 0;
const close = () => open.set(null);

/** Asks for a name. Android has no prompt of its own, so the name dialog stands in everywhere. */
export const promptText = (prompt: TextPrompt): void => open.set({ prompt, key: ++lastKey });

/** Stands once, above every screen. */
export function TextPromptHost() {
  const shown = useSyncExternalStore(open.subscribe, open.read);
  return shown && <PromptDialog key={shown.key} {...shown.prompt} />;
}

/** A name dialog that keeps its own draft and closes when it is submitted. */
function PromptDialog({ title, submitLabel, cancelLabel, defaultValue, onSubmit }: TextPrompt) {
  const [draft, setDraft] = useState(defaultValue);
  return (
    <NameDialog
      texts={{ title, save: submitLabel, cancel: cancelLabel }}
      draft={draft}
      saving={false}
      onChange={setDraft}
      onSave={(text) => {
        close();
        onSubmit(text);
      }}
      onClose={close}
    />
  );
}
