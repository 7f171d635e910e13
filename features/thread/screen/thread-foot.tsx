/*
 * Joins what the thread's hooks know into the composer at the foot of the screen. ThreadFoot turns
 * their results into flat props, and the memoized Foot draws the dock and the composer from them.
 * The memo helps as long as the props keep their identity, so the handlers go through
 * useStableActions and the mention list through useMemo. Presses travel back the other way, from
 * the composer through actions to send, voice and catalog.
 */
import { memo, useMemo, useState } from "react";
import { cronLabels } from "#i18n/cron-labels.ts";
import { type Translate, useI18n } from "#i18n/t.ts";
import { buildComposerMentionOptions } from "#shared/composer/mention-options.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { channelMessageSender } from "#shared/thread/replies.ts";
import { useStableActions } from "#ui/hooks/use-latest.ts";
import type { ThreadAttachments } from "../attachments/use-thread-attachments.ts";
import { ThreadComposerDock } from "../composer/thread-composer-dock.tsx";
import { ThreadComposer } from "../composer/thread-composer.tsx";
import type { ThreadComposerProps } from "../composer/types.ts";
import type { ThreadHeaderStyles } from "../header/header-styles.ts";
import { speakerName } from "../rows/speaker-name.ts";
import type { ThreadSend } from "../send/use-thread-send.ts";
import type { ThreadVoice } from "../voice/use-thread-voice.ts";
import type { ThreadContent } from "./use-thread-content.ts";
import type { ThreadPlace } from "./use-thread-place.ts";

interface ThreadFootProps {
  place: ThreadPlace;
  content: ThreadContent;
  hidden: boolean;
  send: ThreadSend;
  voice: ThreadVoice;
  working: boolean;
}

/** Where the next message is written. */
export function ThreadFoot({ place, content, hidden, send, voice, working }: ThreadFootProps) {
  const { t } = useI18n();
  const { title, read, account, catalog } = content;
  const { replyTarget, replyQuote, setReplyTarget, setReplyQuote } = send;
  // The arrow functions are new on each render, and passing them straight to Foot would defeat its
  // memo. Nothing here waits for send or stop, so void drops their results.
  const actions = useStableActions<FootActions>({
    send: () => void send.send(),
    stop: () => void send.stop(),
    startVoiceCall: () => voice.startVoiceCall(),
    runSlashAction: send.runSlashAction,
    requestMentions: catalog.onMentionRequested,
    dismissReply() {
      // Target and quote are cleared together, or the quote would still be handed to the dock and
      // the composer without the message it came from.
      setReplyTarget(null);
      setReplyQuote(null);
    },
  });
  // onCall is also true while the screen has no focus, so a chat beneath another screen gives its
  // composer the same value as during a call. replyAuthor is a string, which the memo compares by
  // value, so working it out anew on each render does no harm.
  return (
    <Foot
      actions={actions}
      threadKey={read.threadKey}
      hidden={hidden}
      styles={place.styles}
      botId={place.botId}
      groupId={place.groupId}
      attachments={content.attachments}
      composerRef={send.composerRef}
      composerPrompt={title ? t("Message {name}", { name: title }) : t("Message…")}
      composerMentionTargets={useMentionTargets(place, content)}
      agentSkills={account.agentSkills}
      replyTarget={replyTarget}
      replyQuote={replyQuote}
      replyAuthor={replyTarget ? authorOf(replyTarget, place.botId, content, t) : ""}
      onCall={voice.inCall || !place.focused}
      isCalling={voice.isCalling}
      voiceStatus={voice.voiceStatus}
      working={working}
      sending={send.sending}
      onFocus={place.keyboard.onFocus}
      autoFocus={place.writesAtOnce}
    />
  );
}

/**
 * A person's message is named after the sender found in its blocks, or "You" when there is none.
 * For a bot's message, speakerName gets the thread's own bot and title as well as the speaker's
 * id, since in a group the two aren't the same.
 */
function authorOf(
  { role, blocks, botId: speakerId }: LoadedMessage,
  botId: string | undefined,
  { history, title, roster }: ThreadContent,
  t: Translate,
) {
  if (role === "user") return channelMessageSender(blocks) || t("You");
  const { mentionBots } = roster;
  // Without a snapshot members is undefined, and the name has to come from the title or the
  // roster.
  const { members } = history.snap ?? {};
  return speakerName({ botId, displayName: title, members, mentionBots }, speakerId, t);
}

/** Everything that "@" offers in this thread. */
function useMentionTargets({ inGroup, groupId }: ThreadPlace, { roster, catalog }: ThreadContent) {
  const { locale, t } = useI18n();
  const { mentionBots: bots, mentionGroups: groups } = roster;
  const { routines, connectors } = catalog;
  // A new array would make Foot draw again, so the list is rebuilt when something it is made from
  // changes. locale counts because of cronLabels, and t because of the three labels.
  return useMemo(
    () =>
      buildComposerMentionOptions({
        query: "",
        includeEveryone: inGroup,
        currentGroupId: groupId,
        bots,
        groups,
        routines,
        connectors,
        cronLabels: cronLabels(locale),
        labels: { bot: t("Bot"), group: t("Group"), everyone: t("Everyone in this group") },
      }),
    [inGroup, groupId, bots, groups, routines, connectors, locale, t],
  );
}

interface FootActions extends Pick<ThreadComposerProps, "send" | "stop"> {
  runSlashAction: ThreadComposerProps["onSlashAction"];
  startVoiceCall: () => void;
  requestMentions: () => void;
  dismissReply: () => void;
}

interface FootProps extends Pick<
  ThreadComposerProps,
  | "botId"
  | "composerPrompt"
  | "composerMentionTargets"
  | "agentSkills"
  | "onCall"
  | "isCalling"
  | "voiceStatus"
  | "working"
  | "sending"
  | "onFocus"
  | "autoFocus"
> {
  actions: FootActions;
  threadKey: string | undefined;
  groupId: string | undefined;
  /**
   * The memo compares this by identity, so a fresh object on each render would redraw the
   * composer.
   */
  attachments: ThreadAttachments;
  hidden: boolean;
  styles: ThreadHeaderStyles;
  composerRef: ThreadSend["composerRef"];
  replyTarget: LoadedMessage | null;
  replyQuote: string | null;
  replyAuthor: string;
}

/** Isn't drawn again while a reply grows above it: the person may be writing. */
const Foot = memo(function Foot(props: FootProps) {
  // What is taken out by name goes to the dock or reaches the composer in another shape; the
  // remainder is spread onto ThreadComposer as it is. A prop added to FootProps lands there too
  // unless it is taken out here. botId stays in rest because the composer needs it as well as the
  // dock.
  const { actions, threadKey, hidden, styles, composerRef, ...composer } = props;
  const { replyTarget, replyQuote, replyAuthor, groupId, attachments, ...rest } = composer;
  const files = attachments.activePendingAttachments;
  // The composer reports this through onChoosing and the dock reads it, so it lives in their
  // common parent. A change redraws Foot without touching the rest of the screen.
  const [isChoosing, setChoosing] = useState(false);
  const { t } = useI18n();
  return (
    <ThreadComposerDock
      hidden={hidden}
      fadeStyle={styles.composerFade}
      replyTarget={replyTarget}
      replyAuthor={replyAuthor}
      replyQuote={replyQuote}
      onDismissReply={actions.dismissReply}
      threadTarget={{ botId: rest.botId, groupId }}
      attachmentNotice={attachments.attachmentNotice}
      attachments={files}
      onRemoveAttachment={attachments.removeAttachment}
      isChoosing={isChoosing}
    >
      <ThreadComposer
        // Each thread has a draft of its own.
        key={threadKey}
        ref={composerRef}
        {...rest}
        styles={styles}
        replyTargetId={replyTarget?.id}
        replyNote={replyTarget ? `${t("Replying to")} ${replyAuthor}` : undefined}
        replyQuote={replyQuote}
        attachmentIds={files.map(({ id }) => id)}
        attachActions={attachments.attachActions}
        attachFrom={attachments.attachFrom}
        send={actions.send}
        stop={actions.stop}
        startVoiceCall={actions.startVoiceCall}
        onSlashAction={actions.runSlashAction}
        onMentionRequested={actions.requestMentions}
        onChoosing={setChoosing}
      />
    </ThreadComposerDock>
  );
});
