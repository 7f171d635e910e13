/*
 * Lays out a message as a column: a text card for each segment, then the choice cards, the
 * computer cards and the app cards. Cards are grouped by kind, so they needn't follow the order of
 * the blocks. The sender's name goes with the first text card, or stands above the column when
 * there are cards but no text. The live label goes to the first text card too.
 */
import { View } from "react-native";
import { blockText } from "#client/thread/message-text.ts";
import { useI18n } from "#i18n/t.ts";
import { knownKind } from "#shared/thread/known-kinds.ts";
import { ComputerCard } from "../cards/computer-card.tsx";
import { AppCards } from "../cards/setup/app-cards.tsx";
import { ChoiceCard } from "../cards/setup/choice-card.tsx";
import { isBlockOf } from "../presentation/message-presentation.ts";
import { messagePresentationSegments } from "../presentation/segments.ts";
import type { MessageBubbleProps } from "../types.ts";
import { bubbleStyles } from "./bubble-styles.ts";
import { MessageTextCard } from "./message-text-card.tsx";
import { type MessageSender, SenderLine } from "./sender-line.tsx";

export interface DefaultPresentationProps extends MessageBubbleProps {
  sender: MessageSender | undefined;
}

/** The text in its bubble, and below it the cards that stand beside it. */
export function DefaultPresentation(props: DefaultPresentationProps) {
  const { t } = useI18n();
  const { message, botId, actionProps, sender, onChoiceDismissed, onOpenComputer } = props;
  const { blocks, role } = message;
  // Choice and computer cards get the action props without the long press, while the text cards
  // and `AppCards` get them whole.
  const { onLongPress: _, ...accessibility } = actionProps;
  // If this list is empty, the `every` below is true as well, so a message of cards alone still
  // gets its name above them.
  const segments = messagePresentationSegments(blocks);
  // An approval counts as a card whatever `knownKind` says of it.
  const hasCards = blocks.some(
    (block) => knownKind(block)?.drawn === "below" || block.kind === "mcp_approval",
  );
  // The text's bubble bears the name. Without a text it isn't drawn, though it may have blocks.
  const isNameAbove = hasCards && segments.every((segment) => blockText(segment) === "");
  // In a group `botId` is just its first member, whose computer this need not be.
  const computerBotId = message.botId ?? (props.groupId ? undefined : botId);
  // A message that names its bot opens that bot's computer, in a group too. A group message that
  // names none leaves this undefined, and the card then has nothing to open.
  const openComputer = computerBotId
    ? () => onOpenComputer(computerBotId, sender?.name ?? t("Bot"))
    : undefined;
  return (
    <View
      style={[bubbleStyles.column, { alignItems: role === "user" ? "flex-end" : "flex-start" }]}
    >
      {isNameAbove ? (
        <SenderLine role={role} sender={sender} isShown={props.showBotSenderName} isAboveCard />
      ) : null}
      {segments.map((segment, index) => (
        <MessageTextCard
          key={index}
          message={{ ...message, blocks: segment.blocks }}
          actionProps={actionProps}
          doubleTapSurface={props.doubleTapSurface}
          userBubble={props.userBubble}
          liveLabel={index === 0 ? props.liveLabel : undefined}
          sender={sender}
          showsSender={index === 0 && props.showBotSenderName}
        />
      ))}
      {blocks.filter(isBlockOf("choice")).map((block, index) => (
        <ChoiceCard
          key={index}
          {...accessibility}
          botId={message.botId ?? botId}
          block={block}
          onDismissed={() => onChoiceDismissed?.(block.question)}
        />
      ))}
      {blocks.filter(isBlockOf("computer")).map((block, index) => (
        <ComputerCard key={index} {...accessibility} block={block} onOpen={openComputer} />
      ))}
      <AppCards message={message} botId={botId} actionProps={actionProps} />
    </View>
  );
}
