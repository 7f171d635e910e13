import { createContext, useContext } from "react";
import type { DesignTokens } from "#ui/theme/tokens.ts";
import type { UserBubbleColors } from "./types.ts";

/** Whether the thread around a message can only be read. */
export const ThreadReadOnlyContext = createContext(false);

export const useThreadReadOnly = () => useContext(ThreadReadOnlyContext);

export function withUserBubble(tokens: DesignTokens, bubble?: UserBubbleColors): DesignTokens {
  if (!bubble) return tokens;
  return { ...tokens, chatUser: bubble.background, chatUserForeground: bubble.foreground };
}
