/*
 * Prepares the mentions of a message and chooses the context that its body is drawn in. A user's
 * message keeps its blocks and gets all bots and app targets, to be matched when its text is
 * drawn. Any other message has its blocks linked here, from the mentions that came with it.
 */
import { memo, useMemo } from "react";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { withBlockMentions } from "../markdown/block-mentions.ts";
import { botLook } from "../presentation/bot-look.ts";
import type { MentionTarget, MessageBubbleProps } from "../types.ts";
import { MessageMentions, UserMentions } from "./mention-contexts.tsx";
import { MessageBubbleBody } from "./message-bubble-body.tsx";

/** One message of a thread. It is drawn again only when one of its properties is another object. */
export const MessageBubble = memo(function MessageBubble(props: MessageBubbleProps) {
  const { message, bots, members, mentions, appMentionTargets, onOpenBot } = props;
  const tokens = useMobileTokens();
  // Both lookups keep their identity until bots or members change; otherwise the context values
  // built from them would be new on every render.
  const looks = useMemo(
    () => ({
      colorOf: (botId: string) => botLook(bots, members, botId).color,
      avatarSetOf: (botId: string) => botLook(bots, members, botId).avatarSet,
    }),
    [bots, members],
  );
  const targets = useMemo(
    (): MentionTarget[] => [
      ...bots.map(({ id, name }) => ({ id, name })),
      ...(appMentionTargets ?? []),
    ],
    [bots, appMentionTargets],
  );
  // Without mentions this is the very same message object, and the comparison further down relies
  // on that to leave out the provider.
  const linked = useMemo(() => {
    if (!mentions || mentions.length === 0) return message;
    const named = mentions.map(({ botId, name }) => ({ id: botId, name }));
    return { ...message, blocks: withBlockMentions(message.blocks, named) };
  }, [message, mentions]);

  if (message.role === "user") {
    return (
      <UserMentions targets={targets} {...looks} tokens={tokens} onOpenBot={onOpenBot}>
        <MessageBubbleBody {...props} />
      </UserMentions>
    );
  }
  // The second condition is there for the type checker: linked can only be another object when
  // there are mentions.
  if (linked === message || !mentions) return <MessageBubbleBody {...props} />;
  return (
    <MessageMentions mentions={mentions} {...looks} tokens={tokens} onOpenBot={onOpenBot}>
      <MessageBubbleBody {...props} message={linked} />
    </MessageMentions>
  );
});
