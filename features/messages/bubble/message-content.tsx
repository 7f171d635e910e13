/*
 * Reduces the blocks of a message or stretch to one kind of presentation and draws that. The
 * sender line and the app cards are built once up front, and the branches place them where they
 * belong. Branches for attachments and text get the sender itself instead of the finished line.
 * Answers leave with the message given here, which MessageBubbleBody replaces with the whole one.
 */
import { memo } from "react";
import { View } from "react-native";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { ActionQuestion } from "../cards/ask/action-question.tsx";
import { AskBlock } from "../cards/ask/ask-block.tsx";
import { InstructionUndo } from "../cards/ask/instruction-undo.tsx";
import { AppCards } from "../cards/setup/app-cards.tsx";
import { withUserBubble } from "../context.ts";
import { messagePresentation } from "../presentation/message-presentation.ts";
import { speakerColorFor } from "../presentation/speaker-color.ts";
import type { MessageBubbleProps } from "../types.ts";
import { AgentEventLabel } from "./agent-event-label.tsx";
import { AttachmentBubble } from "./attachment-bubble.tsx";
import { bubbleStyles } from "./bubble-styles.ts";
import { ChannelLine } from "./channel-line.tsx";
import { DefaultPresentation } from "./default-presentation.tsx";
import { PeerChip } from "./peer-chip.tsx";
import { SenderLine } from "./sender-line.tsx";

/**
 * Only a bot's message has a sender; for other roles this is undefined. The name's color is chosen
 * with the background in view, and tokens.muted is also what MessageTextCard puts behind a bot's
 * text.
 */
function senderOf({ message, members, botName, bots }: MessageBubbleProps, background: string) {
  if (message.role !== "bot") return undefined;
  return {
    name: botName,
    color: speakerColorFor(bots, members, message.botId, background),
  };
}

/** The one presentation of a message, or of a stretch of it. */
export const MessageContent = memo(function MessageContent(props: MessageBubbleProps) {
  const { message, members, actionProps, canAnswer, canDismiss, onAnswer } = props;
  const tokens = withUserBubble(useMobileTokens(), props.userBubble);
  const shown = messagePresentation(message.blocks);
  const sender = senderOf(props, tokens.muted);
  const senderLine = (
    <SenderLine role={message.role} sender={sender} isShown={props.showBotSenderName} isAboveCard />
  );
  const appCards = <AppCards message={message} botId={props.botId} actionProps={actionProps} />;

  // There is no default, so a new kind of presentation needs its own case here, or it draws
  // nothing.
  switch (shown.kind) {
    case "instruction_undo":
      return (
        <InstructionUndo
          botId={shown.botId}
          versionId={shown.versionId}
          instructions={shown.instructions}
        />
      );
    // A dismissal travels the same way as an answer: empty text, no fields, and true as the last
    // argument. That flag is what sets it apart.
    case "question":
      return (
        <View style={bubbleStyles.column}>
          {senderLine}
          <AskBlock
            ask={shown.ask}
            canAnswer={canAnswer}
            canDismiss={canDismiss}
            onAnswer={(answer, fields) => onAnswer(message, answer, fields)}
            onDismiss={() => onAnswer(message, "", undefined, true)}
            actionProps={actionProps}
          />
          {appCards}
        </View>
      );
    // Like the undo, peer and channel cases, this stands alone, without a sender line or app
    // cards.
    case "agent_event":
      return (
        <AgentEventLabel handoff={shown.handoff} members={members} actionProps={actionProps} />
      );
    case "peer":
      return <PeerChip {...props} block={shown.block} tokens={tokens} />;
    case "channel":
      return <ChannelLine block={shown.block} tokens={tokens} actionProps={actionProps} />;
    // With no question or text to follow, the app cards come directly under the sender line.
    case "app_cards":
      return (
        <View style={bubbleStyles.column}>
          {senderLine}
          {appCards}
        </View>
      );
    // Passes on just the answer, such as "allow". It has no fields and no way to dismiss, so
    // canDismiss is not handed down.
    case "action_question":
      return (
        <View style={bubbleStyles.column}>
          {senderLine}
          <ActionQuestion
            ask={shown.ask}
            canAnswer={canAnswer}
            onAnswer={(answer) => onAnswer(message, answer)}
            actionProps={actionProps}
            tokens={tokens}
          />
          {appCards}
        </View>
      );
    case "attachments":
      return (
        <View style={bubbleStyles.column}>
          <AttachmentBubble
            {...props}
            tokens={tokens}
            sender={sender}
            showsSender={props.showBotSenderName}
          />
          {appCards}
        </View>
      );
    // The adjusted tokens are not passed along here; the props still carry userBubble, from which
    // they can be derived again.
    case "text":
      return <DefaultPresentation {...props} sender={sender} />;
  }
});
