import { createContext, useContext } from "react";
import type { DesignTokens } from "#ui/theme/tokens.ts";
import type { UserBubbleColors } from "./types.ts";

/** Whether the thread around a message can only be read. */
export const ThreadReadOnlyContext = createContext(false);

export const useThreadReadOnly = () => useContext(ThreadReadOnlyContext);

/** What a screen reader hears of a message after its sender: what it replies to, and its reactions. */
export const MessageNoteContext = createContext("");

/** Markdown builds its styles anew for every new set of colours, so the bubbles share one. */
const tinted = new WeakMap<UserBubbleColors, Map<DesignTokens, DesignTokens>>();

export function withUserBubble(tokens: DesignTokens, bubble?: UserBubbleColors): DesignTokens {
  if (!bubble) return tokens;
  const sets = tinted.get(bubble) ?? new Map<DesignTokens, DesignTokens>();
  tinted.set(bubble, sets);
  const set = sets.get(tokens) ?? {
    ...tokens,
    chatUser: bubble.background,
    chatUserForeground: bubble.foreground,
  };
  sets.set(tokens, set);
  return set;
}
