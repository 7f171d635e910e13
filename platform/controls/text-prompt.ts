import { Alert } from "react-native";

export interface TextPrompt {
  title: string;
  cancelLabel: string;
  submitLabel: string;
  defaultValue: string;
  onSubmit: (text: string) => void;
}

/** Asks for a line of text in the system's own dialog. Android has none and shows nothing. */
export function promptText(prompt: TextPrompt): void {
  Alert.prompt(
    prompt.title,
    undefined,
    [
      { text: prompt.cancelLabel, style: "cancel" },
      { text: prompt.submitLabel, onPress: (text?: string) => prompt.onSubmit(text ?? "") },
    ],
    "plain-text",
    prompt.defaultValue,
  );
}
