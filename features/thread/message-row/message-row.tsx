/*
 * Draws one row of a thread: separators above, then the avatar of a bot at work beside a column
 * with reply line, message and reactions. The row's props flow down whole to the avatar and the
 * column, and the column works out layout, actions and likes from them before it hands the bubble
 * what it needs. Presses go back up through the row's actions. The row is memoized, so it is drawn
 * again only when a prop changes by identity; a prop made anew each time would undo that.
 * Everything inside the outer view stands within the boundary.
 */
import { memo, useCallback } from "react";
import { type LayoutChangeEvent, StyleSheet, View } from "react-native";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { MessageBubble } from "#features/messages/bubble/message-bubble.tsx";
import { MessageNoteContext, ThreadReadOnlyContext } from "#features/messages/context.ts";
import { isCenteredAgentEvent } from "#features/messages/presentation/segments.ts";
import { type Translate, useI18n } from "#i18n/t.ts";
import { runStatusOf } from "#shared/runs/run-status.ts";
import { liveMessageComposing } from "#shared/thread/live-message.ts";
import { isLiveReply } from "#shared/thread/live-messages.ts";
import { isPeerReceiptBlocks } from "#shared/thread/peer-replies.ts";
import { isUnreadable } from "#shared/thread/readable-message.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import type { MessageRowModel } from "../types.ts";
import { canDoubleTapReact } from "./double-tap.ts";
import { canReact } from "./message-actions.ts";
import { MessageBoundary } from "./message-boundary.tsx";
import { MessageContextMenu } from "./message-context-menu.tsx";
import { messageRowLayout } from "./message-row-layout.ts";
import { ReactionChips } from "./reaction-chips.tsx";
import { repliedText, ReplyLine } from "./reply-line.tsx";
import { TimeSeparator } from "./time-separator.tsx";
import { UnreadDivider } from "./unread-divider.tsx";
import { useFoundRef } from "./use-found-ref.ts";
import { useLike } from "./use-like.ts";
import { useMessageActions } from "./use-message-actions.ts";

/**
 * Used twice, as the margin above a row and as part of the height it reports. The two must stay
 * the same, or the reported heights no longer add up to the list.
 */
const ROW_GAP = 12;

/** One message of a thread, with all that stands around it. */
export const MessageRow = memo(function MessageRow(row: MessageRowModel) {
  const { message, actions, separator, enableJump, index } = row;
  const { muted } = useMobileTokens();
  const isOwn = message.role === "user";

  // Called only while jumping is enabled. The position is reported in any case, the height only
  // when there is one. The measured height leaves out the margin, so it is added: a row of 48 is
  // reported as 60.
  function reportLayout({ nativeEvent: { layout } }: LayoutChangeEvent) {
    actions.layout(message.id, layout.y, index);
    // In a browser a covered screen has no size.
    if (layout.height > 0) row.onHeight?.(message.id, ROW_GAP + layout.height);
  }

  return (
    <View
      collapsable={!enableJump} // Android holds a row in its place, which therefore has to be there
      onLayout={enableJump ? reportLayout : undefined}
      style={[styles.row, row.highlighted && { backgroundColor: muted }]}
    >
      <MessageBoundary record={message}>
        {separator ? <TimeSeparator createdAt={message.createdAt} /> : null}
        {row.unreadDivider ? <UnreadDivider afterSeparator={separator} /> : null}
        <View style={[styles.line, isOwn && { justifyContent: "flex-end" }]}>
          <ActivityAvatar {...row} />
          <MessageColumn {...row} />
        </View>
      </MessageBoundary>
    </View>
  );
});

function ActivityAvatar(row: MessageRowModel) {
  const { activityBotId, activityColor, activityAvatarSet, activityStatus, inGroup } = row;
  const { mutedForeground } = useMobileTokens();
  // MessageColumn looks at the same field to decide whether it has to share the line with an
  // avatar.
  if (!activityBotId) return null;
  return (
    <View style={styles.avatar}>
      <BotAvatar
        color={activityColor ?? mutedForeground}
        avatarSet={activityAvatarSet}
        identity={activityBotId}
        size={inGroup ? 20 : 28}
        status={runStatusOf(activityStatus)}
        motion="running"
        composing={liveMessageComposing(row.message.blocks)}
        pokeable
      />
    </View>
  );
}

/** The reply line, the message itself and the reactions to it. */
function MessageColumn(row: MessageRowModel) {
  const { message, actions, groupId, botId } = row;
  const { id, role, blocks } = message;
  // Thrown while rendering, so that MessageBoundary shows its notice in place of the row's
  // content. It comes before the layout, which goes through the blocks.
  if (isUnreadable(blocks)) throw new Error("The blocks of a message can't be read");
  const layout = messageRowLayout(blocks);
  const side = role === "user" ? "flex-end" : "flex-start";
  const { t } = useI18n();
  // One ref serves three: the hook that deals with a found message, the message actions and the
  // pressable surface it is attached to.
  const foundRef = useFoundRef(row);
  const actionProps = useMessageActions(row, foundRef);
  const { like, isPending } = useLike(row);
  // Where this is false the surface gets no handler for double taps and therefore doesn't watch
  // touches at all.
  const likesByDoubleTap = canDoubleTapReact(canReact(row), blocks, row.waitingForUser);
  // Binds the message's id. It keeps its identity while the actions and the id stay the same, so
  // the bubble isn't handed a new function with each render.
  const dismissChoice = useCallback(
    (question: string) => actions.dismissChoice(id, question),
    [actions, id],
  );
  // The mouse's button needs free room beside the message, so there is none when the column has a
  // set width or an avatar stands next to it. Otherwise it goes to the side the message isn't
  // aligned to: the start for a user's, the end for a bot's. Receipts from peers go without the
  // reply line.
  return (
    <View
      style={[
        // What comes in from a bot or a channel has the role of a user, too, but belongs to no side.
        { alignItems: isCenteredAgentEvent(blocks) ? "stretch" : side },
        { width: layout.width, maxWidth: layout.maxWidth },
        row.activityBotId ? styles.besideAvatar : null,
      ]}
    >
      {isPeerReceiptBlocks(blocks) ? null : (
        <ReplyLine
          threadTarget={groupId ? { groupId } : { botId }}
          targetId={message.replyToMessageId}
          quote={message.replyQuote}
          preview={message.replyPreview}
          author={row.replyAuthor}
          fallbackText={row.replyFallbackText}
          onJump={actions.jump}
        />
      )}
      <MessageContextMenu
        ref={foundRef}
        fullWidth={layout.menuFullWidth}
        isTabStop={row.isTabStop}
        moreAt={layout.width || row.activityBotId ? undefined : role === "user" ? "start" : "end"}
        onLongPress={actionProps.onLongPress}
        onDoubleTap={likesByDoubleTap ? like : undefined}
      >
        <ThreadReadOnlyContext value={row.readOnly}>
          <MessageNoteContext value={messageNote(row, t)}>
            <MessageBubble
              message={message}
              botId={row.bubbleBotId}
              groupId={groupId}
              botName={row.botName}
              showBotSenderName={row.showBotSenderName}
              bots={row.bots}
              members={row.members}
              canAnswer={row.canAnswer}
              canDismiss={row.canDismiss}
              mentions={row.mentions}
              appMentionTargets={row.appMentionTargets}
              peerReplies={row.peerReplies}
              backgroundTasks={row.backgroundTasks}
              liveLabel={row.liveLabel}
              userBubble={row.userBubble}
              actionProps={actionProps}
              // As the finished reply will have it: another surface would be drawn with all its text.
              doubleTapSurface={likesByDoubleTap || isLiveReply(message)}
              onAnswer={actions.answer}
              onOpenBot={actions.openBot}
              onOpenComputer={actions.openComputer}
              onChoiceDismissed={dismissChoice}
              onPreviewMarkdown={actions.previewMarkdown}
              onPreviewImage={actions.previewImage}
              onTogglePeerReplies={actions.togglePeerReplies}
              onOpenPeerChat={actions.openPeerChat}
              onHelperToggle={actions.helperToggle}
              onJump={actions.jump}
            />
          </MessageNoteContext>
        </ThreadReadOnlyContext>
      </MessageContextMenu>
      <ReactionChips
        reactions={row.messageReactions}
        isLikePending={isPending}
        isOwnMessage={role === "user"}
      />
    </View>
  );
}

/**
 * What the message says about itself beyond its text, handed to the bubble through context. A
 * reply to Ada's "Hello" with two thumbs up becomes "Replying to Ada: Hello. Reactions: 👍 2".
 */
function messageNote(row: MessageRowModel, t: Translate): string {
  const { replyToMessageId, replyQuote: quote, replyPreview: preview } = row.message;
  const { replyAuthor: author, replyFallbackText: fallbackText } = row;
  // Null and undefined differ here: a preview of null means no reply is mentioned, while a missing
  // one still counts as a reply and leaves the wording to the other fields.
  const isReply = replyToMessageId !== undefined && preview !== null;
  // A count appears only above one. Without reactions this is an empty string, which drops the
  // whole part below.
  const reactions = [...(row.messageReactions ?? [])]
    .map(([emoji, count]) => (count > 1 ? `${emoji} ${count}` : emoji))
    .join(", ");
  // Parts that don't apply are false or empty and are filtered out before joining, so no stray
  // full stop is left. With neither part the note is an empty string.
  return [
    isReply && `${t("Replying to")} ${repliedText({ quote, preview, author, fallbackText }, t)}`,
    reactions && t("Reactions: {reactions}", { reactions }),
  ]
    .filter(Boolean)
    .join(". ");
}

/**
 * The column beside an avatar flexes to take what the avatar and the gap of 8 leave of the line.
 */
const styles = StyleSheet.create({
  row: { width: "100%", marginTop: ROW_GAP, borderRadius: 20 },
  line: { flexDirection: "row", gap: 8 },
  avatar: { marginTop: 22 },
  besideAvatar: { flex: 1 },
});
