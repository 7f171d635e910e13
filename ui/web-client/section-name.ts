import { SECTION_NAME_MAX_LENGTH } from "#contract/text-limits.ts";
import { promptText, type TextPrompt } from "./text-prompt.tsx";

/** Asks for the name of a section of the inbox, and submits only a new one. */
export function promptSectionName({ defaultValue, onSubmit, ...labels }: TextPrompt): void {
  promptText({
    ...labels,
    defaultValue,
    onSubmit(text) {
      const name = cutTo(SECTION_NAME_MAX_LENGTH, text.trim());
      if (name !== "" && name !== defaultValue) onSubmit(name);
    },
  });
}

/** Never between the two halves of one character. */
function cutTo(length: number, text: string): string {
  return text.slice(0, length).replace(/[\uD800-\uDBFF]$/, "");
}
