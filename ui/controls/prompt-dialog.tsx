import { useState } from "react";
import { NameDialog } from "./name-dialog.tsx";

export interface TextPrompt {
  title: string;
  cancelLabel: string;
  submitLabel: string;
  defaultValue: string;
  onSubmit: (text: string) => void;
}

/** A name dialog that keeps its own draft and closes when it is submitted. */
export function PromptDialog(props: TextPrompt & { onClose: () => void }) {
  const { title, submitLabel, cancelLabel, defaultValue, onSubmit, onClose } = props;
  const [draft, setDraft] = useState(defaultValue);
  return (
    <NameDialog
      texts={{ title, save: submitLabel, cancel: cancelLabel }}
      draft={draft}
      saving={false}
      onChange={setDraft}
      onSave={(text) => {
        onClose();
        onSubmit(text);
      }}
      onClose={onClose}
    />
  );
}
