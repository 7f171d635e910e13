/*
 * Ties the composer, the reply state, the attachments and the outbox together for one thread
 * screen. Sending reads a draft, makes an outbox entry from it, empties the composer and only then
 * hands the entry to delivery, so the person can write on while it travels. Deliveries come back
 * through a subscription that lasts as long as the screen. Stopping, answering and reacting are
 * passed on to the thread actions with this screen's options.
 */
import { type Href, router, useNavigation } from "expo-router";
import { type RefObject, useEffect, useEffectEvent, useRef, useState } from "react";
import { subscribeDelivered } from "#client/outbox/drain.ts";
import { prepareUnsentSends } from "#client/outbox/outbox-scope.ts";
import { findUnsentSend, isLineMoving } from "#client/outbox/outbox.ts";
import { subscribeUploaded } from "#client/outbox/send-requests.ts";
import type { UnsentSend } from "#client/outbox/unsent-send.ts";
import type { MessageReaction } from "#contract/reactions.ts";
import { keepSentArtifact } from "#features/messages/artifacts/artifact-cache.ts";
import type { AnswerMessage } from "#features/messages/types.ts";
import { t } from "#i18n/t.ts";
import { announce } from "#platform/input/announce.ts";
import type { SlashActionId } from "#shared/composer/prompt.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { openChat } from "#ui/frame/open-chat.ts";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import type { ComposerHandle } from "../composer/types.ts";
import { chatSettingsRoute } from "../header/chat-settings-route.ts";
import { afterDelivery, type SentTo } from "./after-delivery.ts";
import { findAskedBot, makeUnsentSend, readDraft } from "./send-draft.ts";
import { answerThreadMessage, reactToMessage, stopThread, targetOf } from "./thread-actions.ts";
import type { ReplyState, ThreadSendOptions } from "./types.ts";
import { useReply } from "./use-reply.ts";

export interface ThreadSend extends ReplyState {
  composerRef: RefObject<ComposerHandle | null>;
  /** The bots' work is being stopped. */
  sending: boolean;
  /** The group that a message from here went to, while the person stays here and writes on. */
  sentTo: SentTo | undefined;
  openSentTo: (group: SentTo) => void;
  /** The message is in the outbox, or still in the composer, before anything else happens. */
  send: () => Promise<void>;
  retry: (entry: UnsentSend) => void;
  stop: () => Promise<void>;
  answer: AnswerMessage;
  react: (message: LoadedMessage, reaction: MessageReaction) => Promise<boolean>;
  runSlashAction: (id: SlashActionId) => void;
}

/** Everything that the person does in a thread. */
export function useThreadSend(options: ThreadSendOptions): ThreadSend {
  const { threadKey, readOnly, scroll, feedback, attachments, markCaughtUp } = options;
  const navigation = useNavigation();
  // clearReply is split off so that spreading the rest into the result doesn't hand it out.
  const { clearReply, ...reply } = useReply(threadKey, options.isThreadEmpty);
  const composerRef = useRef<ComposerHandle>(null);
  /** Send was pressed, and its message isn't made yet. */
  const isPreparing = useRef(false);
  const [sentTo, setSentTo] = useState<SentTo>();
  const [sending, setSending] = useState(false);

  function showSentTo(group: SentTo) {
    setSentTo(group);
    announce(t("Sent to {name}", { name: group.name }));
  }

  // An effect event sees the options of the latest render, though the subscription below is made
  // just once per mount.
  const onDelivered = useEffectEvent((entry: UnsentSend) => {
    // Without a composer this is false, as it is for an empty prompt.
    const isWriting = Boolean(composerRef.current?.snapshot().promptText);
    afterDelivery(entry, { ...options, showSentTo }, navigation.isFocused(), isWriting);
  });
  useEffect(() => subscribeDelivered((entry) => onDelivered(entry)), []);
  useEffect(
    () =>
      subscribeUploaded((...upload) => {
        keepSentArtifact(...upload).catch(() => {}); // it is then downloaded like any other
      }),
    [],
  );

  const dropOtherFiles = useEffectEvent(() => {
    // Files carry the key of the thread they were added in. Going from thread A to B keeps B's and
    // drops A's.
    attachments.setPendingAttachments((files) =>
      files.filter((file) => file.threadKey === threadKey),
    );
    attachments.setAttachmentNotice(null);
  });
  useEffect(() => dropOtherFiles(), [threadKey]);

  // Whose message it will be is found out now, so that Send needn't wait for it.
  useEffect(() => {
    if (threadKey && !readOnly) prepareUnsentSends().catch(() => {}); // sending tries again
  }, [threadKey, readOnly]);

  function followOwnSend() {
    markCaughtUp();
    options.showLatest(scroll.behavior.current.onOwnSend());
  }

  function emptyComposer({ payload }: UnsentSend) {
    // Only files that are in the entry are taken away. One that was added while the entry was
    // being made stays for the next message.
    const sent = new Set(payload.attachments.map(({ id }) => id));
    composerRef.current?.reset();
    clearReply();
    attachments.setPendingAttachments((files) => files.filter(({ id }) => !sent.has(id)));
    attachments.setAttachmentNotice(null);
    setSentTo(undefined);
  }

  async function send() {
    const composer = composerRef.current;
    // isPreparing is a ref because a second press can come before React renders again, when state
    // would still hold the old value. A running stop blocks sending too.
    if (!composer || !targetOf(options) || sending || isPreparing.current) return;
    const draft = readDraft(composer, reply, options);
    if (!draft) return;
    // When the draft asks for another bot, its chat is opened instead: no entry is made, and the
    // composer is not emptied here.
    const bot = findAskedBot(draft, options);
    if (bot) {
      options.openBotChat(bot, false);
      return;
    }
    isPreparing.current = true;
    const entry = await makeUnsentSend(draft, composerRef, options);
    isPreparing.current = false;
    if (!entry) return;
    // The composer may have unmounted during the wait. The entry is still sent below, but there is
    // nothing left to empty or scroll.
    if (composerRef.current) {
      emptyComposer(entry);
      followOwnSend();
    }
    await feedback.send(entry);

    // Looks at what became of the entry once the attempt is over. One that is no longer in the
    // outbox, or is queued in a line that still moves, needs no word.
    const left = findUnsentSend(entry);
    if (!left || (left.state === "queued" && isLineMoving())) return;
    // Its bubble shows that it waits, and says nothing. Whatever else goes wrong has an alert.
    if (left.state === "queued") announce(left.error ?? t("Could not reach the server"));
    else options.refresh().catch(() => {}); // the chat may be gone
  }

  function retry(entry: UnsentSend) {
    followOwnSend();
    // The entry exists already, so a retry skips the draft and leaves alone whatever is now in the
    // composer.
    if (!readOnly) void feedback.send(entry, true);
  }

  async function stop() {
    // A second press during a running stop is ignored. stopThread reports its own failures instead
    // of throwing them, so the flag is lowered after those as well.
    if (sending) return;
    setSending(true);
    await stopThread({ ...options, setError: feedback.setError });
    setSending(false);
  }

  return {
    ...reply,
    composerRef,
    sending,
    sentTo,
    openSentTo(group) {
      // The notice goes before the group opens, so it isn't still there when the person returns to
      // this screen.
      setSentTo(undefined);
      openChat(group);
    },
    send,
    retry,
    stop,
    // Answering counts as having caught up, so the line above the unread messages goes away with
    // it.
    answer: (...answer) => answerThreadMessage({ ...options, markRead: markCaughtUp }, ...answer),
    react: (message, reaction) => reactToMessage(options, message, reaction),
    runSlashAction(id) {
      // Undefined when this thread has no settings to show, and then the action does nothing.
      const settings = chatSettingsRoute(options);
      if (id !== "chat-settings") router.navigate(accountRoute(id));
      else if (settings) openInOwnSpace(settings);
    },
  };
}

/**
 * Only "settings-usage" adds a focus parameter. Any other id opens the account page without one.
 */
const accountRoute = (id: SlashActionId): Href => ({
  pathname: "/account",
  params: id === "settings-usage" ? { focus: "usage" } : {},
});
