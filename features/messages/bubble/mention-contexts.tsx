/*
 * Hands the drawing of mentions down to the text of a message through two React contexts, one for
 * user text and one for bot text. The user side carries the possible targets along with a renderer
 * that is given an id and a name. The bot side carries a lookup that answers undefined for an id
 * outside its mentions. Both values are memoized, so readers are drawn again only when a target, a
 * look or a handler is another object.
 */
import { createContext, type ReactElement, type ReactNode, useMemo } from "react";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import type { DesignTokens } from "#ui/theme/tokens.ts";
import { BotMention } from "../presentation/bot-mention.tsx";
import type { KnownBot, MentionTarget } from "../types.ts";

/** For a user's text: whom it may mention, and what a mentioned bot looks like. */
export const UserMentionsContext = createContext<
  | {
      targets: MentionTarget[];
      renderBot: (botId: string, name: string, textColor: string) => ReactElement;
    }
  | undefined
>(undefined);

/** For a bot's text: what stands for a bot that it mentions. */
export const MessageMentionsContext = createContext<
  ((botId: string) => ReactElement | undefined) | undefined
>(undefined);

interface MentionLook {
  colorOf: (botId: string) => string | undefined;
  avatarSetOf?: (botId: string) => KnownBot["avatarSet"];
  tokens: DesignTokens;
  onOpenBot: (botId: string, name: string) => void;
  children: ReactNode;
}

export interface UserMentionsProps extends MentionLook {
  targets: MentionTarget[];
}

export function UserMentions({ targets, children, ...look }: UserMentionsProps) {
  const { colorOf, avatarSetOf, tokens, onOpenBot } = look;
  const value = useMemo(
    () => ({
      targets,
      // The caller supplies the name from the text itself, so the block is put together here and
      // no stored one is looked up.
      renderBot: (botId: string, name: string, textColor: string) => (
        <BotMention
          textColor={textColor}
          block={{ botId, name, status: "created" }}
          color={colorOf(botId)}
          avatarSet={avatarSetOf?.(botId)}
          tokens={tokens}
          onOpenBot={onOpenBot}
        />
      ),
    }),
    [targets, colorOf, avatarSetOf, tokens, onOpenBot],
  );
  return <UserMentionsContext value={value}>{children}</UserMentionsContext>;
}

export interface MessageMentionsProps extends MentionLook {
  mentions: readonly MessageBlockOf<"child_bot">[];
}

export function MessageMentions({ mentions, children, ...look }: MessageMentionsProps) {
  const { colorOf, avatarSetOf, tokens, onOpenBot } = look;
  const renderMention = useMemo(
    () => (botId: string) => {
      // The first block with this id wins if a bot is mentioned twice. An id without a block gives
      // undefined, which leaves the fallback to the caller.
      const block = mentions.find((mention) => mention.botId === botId);
      return block ? (
        <BotMention
          block={block}
          color={colorOf(botId)}
          avatarSet={avatarSetOf?.(botId)}
          tokens={tokens}
          onOpenBot={onOpenBot}
        />
      ) : undefined;
    },
    [mentions, colorOf, avatarSetOf, tokens, onOpenBot],
  );
  return <MessageMentionsContext value={renderMention}>{children}</MessageMentionsContext>;
}
