/*
 * Draws the text of a message, as markdown unless a user wrote it. A user's text is drawn
 * literally, with links and mentions picked out, or handed to LongText without mentions once it
 * passes MAX_PARAGRAPH_LENGTH. How a mention looks comes from the two contexts, so a caption
 * outside their providers still draws its text.
 */
import { Fragment, memo, useContext, useMemo } from "react";
import { Text } from "react-native";
import type { MessageRole } from "#contract/messages/message.ts";
import { withShortMarkRuns } from "#shared/text/hidden-characters.ts";
import { type Appearance, type DesignTokens, typeScale } from "#ui/theme/tokens.ts";
import { withBlockMentions } from "../markdown/block-mentions.ts";
import { ChatMarkdown } from "../markdown/chat-markdown.tsx";
import { LinkifiedText } from "../markdown/links/linkified-text.tsx";
import { LongText } from "../markdown/long-text.tsx";
import { MAX_PARAGRAPH_LENGTH, MAX_PLAIN_LINKS } from "../markdown/parse/budget.ts";
import { AppMention } from "./app-mention.tsx";
import { MessageMentionsContext, UserMentionsContext } from "./mention-contexts.tsx";

export interface MessageCaptionProps {
  role: MessageRole;
  text: string;
  tokens: DesignTokens;
  colorScheme: Appearance;
  /** The text is still growing. */
  streaming: boolean;
}

/** The text of a message. What a user wrote is never read as markdown. */
export const MessageCaption = memo(function MessageCaption({
  role,
  text,
  tokens,
  colorScheme,
  streaming,
}: MessageCaptionProps) {
  // Read ahead of the early returns, because a hook has to run on every render, although only the
  // markdown needs it.
  const renderMention = useContext(MessageMentionsContext);
  if (role === "user" && text.length > MAX_PARAGRAPH_LENGTH) {
    return (
      <LongText
        text={withShortMarkRuns(text)}
        style={[typeScale.body, { color: tokens.chatUserForeground }]}
      />
    );
  }
  if (role === "user") return <UserText text={withShortMarkRuns(text)} tokens={tokens} />;
  return (
    <ChatMarkdown
      palette={tokens}
      colorScheme={colorScheme}
      streaming={streaming}
      renderMention={renderMention}
    >
      {text}
    </ChatMarkdown>
  );
});

function UserText({ text, tokens }: Pick<MessageCaptionProps, "text" | "tokens">) {
  const mentions = useContext(UserMentionsContext);
  const targets = mentions?.targets;
  // An empty list means that there is nothing to link, and the text is then drawn in one piece.
  const parts = useMemo(() => {
    if (!targets || targets.length === 0) return [];
    const [block] = withBlockMentions([{ kind: "text", text }], targets, { literal: true });
    const found = block?.mentionParts ?? [];
    // Plain pieces between mentions count too: one mention in the middle of a sentence makes three
    // parts. Past the limit no mention is linked at all, not just those beyond it.
    return found.length > MAX_PLAIN_LINKS ? [] : found;
  }, [text, targets]);

  const color = tokens.chatUserForeground;
  const plain = (piece: string) => (
    <LinkifiedText color={color} linkColor={color} palette={tokens}>
      {piece}
    </LinkifiedText>
  );
  // A part without a kind is plain text, so at least one part must have a kind for the split to be
  // worth drawing.
  if (!mentions || !parts.some(({ kind }) => kind)) return plain(text);
  return (
    <Text accessibilityLabel={text} style={[typeScale.body, { color }]}>
      {parts.map((part, index) => (
        <Fragment key={index}>
          {part.kind === "bot" ? (
            mentions.renderBot(part.botId, part.text.slice(1), color)
          ) : part.kind === "connector" ? (
            <AppMention text={part.text} logo={part.logo} color={color} />
          ) : (
            plain(part.text)
          )}
        </Fragment>
      ))}
    </Text>
  );
}
