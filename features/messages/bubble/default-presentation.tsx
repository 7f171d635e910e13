import { View } from "react-native";
import { AppCards } from "../cards/app-cards.tsx";
import { QuietLine } from "../cards/quiet-line.tsx";
import { DISMISSED_CHOICE_ANSWER_ID } from "../presentation/choices.ts";
import { messagePresentationSegments } from "../presentation/segments.ts";
import type { MessageBubbleProps } from "../types.ts";
import { bubbleStyles } from "./bubble-styles.ts";
import { isBlockOf } from "./message-presentation.ts";
import { MessageTextCard } from "./message-text-card.tsx";
import type { MessageSender } from "./sender-line.tsx";

export interface DefaultPresentationProps extends MessageBubbleProps {
  sender: MessageSender | undefined;
}

/** The text in its bubble, and below it the cards that stand beside it. */
export function DefaultPresentation(props: DefaultPresentationProps) {
  const { message, actionProps } = props;
  const { blocks, role } = message;
  const choices = blocks
    .filter(isBlockOf("choice"))
    .filter(({ answerId }) => answerId !== DISMISSED_CHOICE_ANSWER_ID);
  return (
    <View
      style={[bubbleStyles.column, { alignItems: role === "user" ? "flex-end" : "flex-start" }]}
    >
      {messagePresentationSegments(blocks).map((segment, index) => (
        <MessageTextCard
          key={index}
          message={{ ...message, blocks: segment.blocks }}
          actionProps={actionProps}
          doubleTapSurface={props.doubleTapSurface}
          userBubble={props.userBubble}
          liveLabel={index === 0 ? props.liveLabel : undefined}
          sender={props.sender}
          showsSender={index === 0 && props.showBotSenderName}
        />
      ))}
      {choices.map(({ question }, index) => (
        <QuietLine key={index} text={question} actionProps={actionProps} />
      ))}
      {blocks.filter(isBlockOf("computer")).map(({ text }, index) => (
        <QuietLine key={index} text={text} actionProps={actionProps} />
      ))}
      <AppCards blocks={blocks} actionProps={actionProps} />
    </View>
  );
}
