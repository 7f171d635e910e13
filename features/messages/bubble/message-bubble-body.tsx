/*
 * Splits a message into stretches and draws each one as a special card or as ordinary content.
 * MessageContent reports an answer with its own stretch as the first argument, and the wrapper
 * here swaps that for the whole message before it reaches onAnswer.
 */
import { useMemo } from "react";
import { View } from "react-native";
import { SpecialMessageCard } from "../cards/work/special-message-card.tsx";
import type { AnswerMessage, MessageBubbleProps } from "../types.ts";
import { bubbleStyles } from "./bubble-styles.ts";
import { MessageContent } from "./message-content.tsx";
import { messageStretches } from "./message-stretches.ts";

/** Bubbles and cards of a message, in the order of its blocks. */
export function MessageBubbleBody(props: MessageBubbleProps) {
  const { message, onAnswer } = props;
  // Keeps the stretch objects the same while the message is, so that the memoized MessageContent
  // can skip drawing.
  const stretches = useMemo(() => messageStretches(message), [message]);
  // An answer is to the message, not to the part of it that asks.
  const answer = useMemo(
    (): AnswerMessage =>
      (_stretch, ...answered) =>
        onAnswer(message, ...answered),
    [message, onAnswer],
  );
  const drawn = stretches.map((stretch) =>
    "special" in stretch ? (
      <SpecialMessageCard
        key={stretch.key}
        special={stretch.special}
        actionProps={props.actionProps}
        bots={props.bots}
        members={props.members}
        onOpenBot={props.onOpenBot}
        onHelperToggle={props.onHelperToggle}
        backgroundTasks={props.backgroundTasks}
        onJump={props.onJump}
      />
    ) : (
      <MessageContent key={stretch.key} {...props} message={stretch.message} onAnswer={answer} />
    ),
  );
  // There is at least one stretch, since even a message without blocks comes back whole.
  return drawn.length === 1 ? drawn : <View style={bubbleStyles.fullWidth}>{drawn}</View>;
}
