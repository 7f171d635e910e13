/*
 * Draws a message with attachments as one bubble: the sender's line, one caption made of all its
 * texts, then a row for each image or file block in the order they came. The role picks the fill
 * and the text colours together, so a change to one needs a look at the others.
 */
import { View } from "react-native";
import { useResolvedAppearance } from "#ui/theme/appearance.ts";
import type { DesignTokens } from "#ui/theme/tokens.ts";
import { isBlockOf } from "../presentation/message-presentation.ts";
import type { MessageBubbleProps } from "../types.ts";
import { AttachmentRow } from "./attachment-row.tsx";
import { bubbleStyles } from "./bubble-styles.ts";
import { MessageCaption } from "./message-caption.tsx";
import { type MessageSender, SenderLine } from "./sender-line.tsx";

export interface AttachmentBubbleProps extends Pick<
  MessageBubbleProps,
  "message" | "botId" | "groupId" | "actionProps" | "onPreviewImage" | "onPreviewMarkdown"
> {
  tokens: DesignTokens;
  sender: MessageSender | undefined;
  showsSender: boolean;
}

export function AttachmentBubble(props: AttachmentBubbleProps) {
  // The rows ask for their files in the group when there is a `groupId`, and `botId` counts only
  // without one.
  const { message, botId, groupId, actionProps, tokens, sender, showsSender } = props;
  const { id, role, blocks } = message;
  const colorScheme = useResolvedAppearance();
  const texts = blocks.filter(isBlockOf("text")).map(({ text }) => text);
  // Empty texts are dropped before the join, so they leave no blank lines: "a", "" and "b" give
  // two lines. If nothing is left, no caption is drawn.
  const caption = texts.filter(Boolean).join("\n");
  const backgroundColor = role === "user" ? tokens.chatUser : tokens.muted;
  return (
    <View style={[bubbleStyles.bubble, { backgroundColor, gap: 8 }]}>
      <SenderLine role={role} sender={sender} isShown={showsSender} />
      {caption ? (
        <MessageCaption
          role={role}
          text={caption}
          tokens={tokens}
          colorScheme={colorScheme}
          streaming={id.startsWith("progress:")}
        />
      ) : null}
      {blocks.filter(isBlockOf("image", "file")).map((block, index) => (
        <AttachmentRow
          key={index}
          block={block}
          color={role === "user" ? tokens.chatUserForeground : tokens.foreground}
          sizeColor={role === "user" ? tokens.chatUserForeground : tokens.mutedForeground}
          actionProps={actionProps}
          threadTarget={groupId ? { groupId } : { botId }}
          onPreviewImage={props.onPreviewImage}
          onPreviewMarkdown={props.onPreviewMarkdown}
        />
      ))}
    </View>
  );
}
