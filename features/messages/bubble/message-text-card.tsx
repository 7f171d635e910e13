/*
 * Draws the text of a message in a colored bubble, with the sender and an optional live label
 * above it. The text is first put into its shown form, which depends on the role, and then goes to
 * MessageCaption. An id that starts with "progress:" marks a text that is still growing, and the
 * caption is told so.
 */
import { Text } from "react-native";
import { blockText } from "#client/thread/message-text.ts";
import { type Translate, useI18n } from "#i18n/t.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { withUserBubble } from "../context.ts";
import { statusLineText } from "../presentation/approval-display.ts";
import { botStopText } from "../presentation/tool-display.ts";
import type { MessageBubbleProps } from "../types.ts";
import { bubbleStyles } from "./bubble-styles.ts";
import { MessageCaption } from "./message-caption.tsx";
import { MessageSurface } from "./message-surface.tsx";
import { type MessageSender, SenderLine } from "./sender-line.tsx";

export interface MessageTextCardProps extends Pick<
  MessageBubbleProps,
  "message" | "actionProps" | "doubleTapSurface" | "userBubble" | "liveLabel"
> {
  sender: MessageSender | undefined;
  showsSender: boolean;
}

/**
 * A bot's text is replaced only when botStopText returns something for it; null or undefined falls
 * back to the text itself. A system text goes through statusLineText, and a user's text stays as
 * written.
 */
function shownText(message: LoadedMessage, t: Translate): string {
  const text = blockText(message);
  if (message.role === "bot") return botStopText(text, t) ?? text;
  return message.role === "system" ? statusLineText(text, t) : text;
}

export function MessageTextCard(props: MessageTextCardProps) {
  const { t } = useI18n();
  const { message, actionProps, doubleTapSurface, userBubble, liveLabel } = props;
  const { id, role } = message;
  const tokens = withUserBubble(useMobileTokens(), userBubble);
  const colorScheme = useResolvedAppearance();
  const text = shownText(message, t);
  // Without text there is no bubble, and so no sender or live label either. The check has to stay
  // below the hooks, which must run on every render.
  if (text === "") return null;

  // System messages share the muted background with those of bots.
  const backgroundColor = role === "user" ? tokens.chatUser : tokens.muted;
  return (
    <MessageSurface
      actionProps={actionProps}
      isPassive={doubleTapSurface}
      style={[bubbleStyles.bubble, { backgroundColor, gap: 4 }]}
    >
      <SenderLine role={role} sender={props.sender} isShown={props.showsSender} />
      {liveLabel ? (
        <Text
          numberOfLines={1}
          style={[bubbleStyles.smallPrint, { color: tokens.mutedForeground }]}
        >
          {liveLabel}
        </Text>
      ) : null}
      <MessageCaption
        role={role}
        text={text}
        tokens={tokens}
        colorScheme={colorScheme}
        streaming={id.startsWith("progress:")}
      />
    </MessageSurface>
  );
}
