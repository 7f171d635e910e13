/** A key press in a web client's composer, whose list of mentions has `optionCount` options. */
export interface MentionKeyEvent {
  key: string;
  shiftKey?: boolean;
  ctrlKey?: boolean;
  metaKey?: boolean;
  /** An input method is composing, and Enter confirms its candidate. */
  isComposing?: boolean;
  optionCount: number;
  highlightedIndex: number;
  enterToSend?: boolean;
}

/** "none" leaves the key to the text field. */
export type MentionPickerAction =
  | { type: "none" | "send" | "dismiss" }
  | { type: "move" | "complete"; index: number };

export function wrapMentionHighlightIndex(index: number, count: number): number {
  return count > 0 ? ((index % count) + count) % count : 0;
}

export function clampMentionHighlightIndex(index: number, count: number): number {
  return Math.max(0, Math.min(index, count - 1));
}

export function resolveMentionPickerKey(event: MentionKeyEvent): MentionPickerAction {
  const { key, optionCount, enterToSend = true } = event;
  if (event.isComposing) return { type: "none" };
  const isEnter = key === "Enter" && !event.shiftKey;
  if (isEnter && (event.ctrlKey || event.metaKey)) return { type: "send" };
  if (optionCount <= 0) return { type: isEnter && enterToSend ? "send" : "none" };
  const index = clampMentionHighlightIndex(event.highlightedIndex, optionCount);
  if (isEnter || key === "Tab") return { type: "complete", index };
  if (key === "ArrowDown" || key === "ArrowUp") {
    const next = key === "ArrowDown" ? index + 1 : index - 1;
    return { type: "move", index: wrapMentionHighlightIndex(next, optionCount) };
  }
  return { type: key === "Escape" ? "dismiss" : "none" };
}
