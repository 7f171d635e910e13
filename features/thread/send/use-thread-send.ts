import { type Href, router, useNavigation } from "expo-router";
import { type RefObject, useEffect, useEffectEvent, useRef, useState } from "react";
import { subscribeDelivered } from "#client/outbox/drain.ts";
import { prepareUnsentSends } from "#client/outbox/outbox-scope.ts";
import { findUnsentSend } from "#client/outbox/outbox.ts";
import { discardUnsentSend, isUnstored } from "#client/outbox/queue-send.ts";
import { subscribeUploaded } from "#client/outbox/send-requests.ts";
import type { UnsentSend } from "#client/outbox/unsent-send.ts";
import type { MessageReaction } from "#contract/reactions.ts";
import { keepSentArtifact } from "#features/messages/artifacts/artifact-cache.ts";
import type { AnswerMessage } from "#features/messages/types.ts";
import { t } from "#i18n/t.ts";
import { announce } from "#platform/input/announce.ts";
import type { SlashActionId } from "#shared/composer/prompt.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import type { ComposerHandle, PendingAttachment } from "../composer/types.ts";
import { chatSettingsRoute } from "../header/chat-settings-route.ts";
import { afterDelivery } from "./after-delivery.ts";
import {
  findAskedBot,
  makeUnsentSend,
  mustWait,
  readDraft,
  type ReadyDraft,
} from "./send-draft.ts";
import { answerThreadMessage, reactToMessage, stopThread, targetOf } from "./thread-actions.ts";
import type { ReplyState, ThreadSendOptions } from "./types.ts";
import { useReply } from "./use-reply.ts";

export interface ThreadSend extends ReplyState {
  composerRef: RefObject<ComposerHandle | null>;
  /** The bots' work is being stopped. */
  sending: boolean;
  /** Send was pressed, and the message leaves as soon as its files are read. */
  isWaiting: boolean;
  /** The message is in the outbox, or still in the composer, before anything else happens. */
  send: () => Promise<void>;
  retry: (entry: UnsentSend) => void;
  stop: () => Promise<void>;
  answer: AnswerMessage;
  react: (message: LoadedMessage, reaction: MessageReaction) => Promise<boolean>;
  runSlashAction: (id: SlashActionId) => void;
}

interface Visit {
  isOver: boolean;
  /** For what Send was pressed last, while its message is being made. */
  asked?: ReadyDraft | undefined;
}

/** Everything that the person does in a thread. */
export function useThreadSend(options: ThreadSendOptions): ThreadSend {
  const { threadKey, readOnly, scroll, feedback, attachments, markCaughtUp } = options;
  const navigation = useNavigation();
  const { clearReply, ...reply } = useReply(threadKey, options.isThreadEmpty);
  const composerRef = useRef<ComposerHandle>(null);
  /** From the opening of a chat until it is left, when its composer goes with all that it holds. */
  const visit = useRef<Visit>({ isOver: false });
  const [waitingChat, setWaitingChat] = useState<string>();
  const [sending, setSending] = useState(false);

  const onDelivered = useEffectEvent((entry: UnsentSend) => {
    const isWriting = Boolean(composerRef.current?.snapshot().promptText);
    afterDelivery(entry, options, navigation.isFocused(), isWriting);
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
    attachments.setPendingAttachments((files) =>
      files.filter((file) => file.threadKey === threadKey || file.isBusy),
    );
    attachments.setAttachmentNotice(null);
  });
  useEffect(() => {
    const own: Visit = { isOver: false };
    visit.current = own;
    dropOtherFiles();
    return () => void (own.isOver = true);
  }, [threadKey]);

  // Whose message it will be is found out now, so that Send needn't wait for it.
  useEffect(() => {
    if (threadKey && !readOnly) prepareUnsentSends().catch(() => {}); // sending tries again
  }, [threadKey, readOnly]);

  function followOwnSend() {
    markCaughtUp();
    options.showLatest(scroll.behavior.current.onOwnSend());
  }

  /** Returns what gives everything back. */
  function clearComposer(composer: ComposerHandle) {
    const giveTextBack = composer.reset();
    const giveReplyBack = clearReply();
    attachments.setAttachmentNotice(null);
    return () => {
      giveTextBack();
      giveReplyBack();
    };
  }

  /** Returns what puts them back. */
  function takeFiles({ payload }: UnsentSend) {
    const ids = new Set(payload.attachments.map(({ id }) => id));
    let taken: readonly PendingAttachment[] = [];
    attachments.setPendingAttachments((files) => {
      taken = files.filter(({ id }) => ids.has(id));
      return files.filter(({ id }) => !ids.has(id));
    });
    return () => attachments.setPendingAttachments((files) => [...taken, ...files]);
  }

  async function send() {
    const composer = composerRef.current;
    const own = visit.current;
    if (!composer || !targetOf(options) || sending) return;
    const draft = readDraft(composer, reply, options);
    if (!draft) return;
    const bot = findAskedBot(draft, options);
    if (bot) {
      options.openBotChat(bot, false);
      return;
    }
    const isBeingMade = own.asked !== undefined;
    own.asked = draft;
    if (isBeingMade) return;
    if (mustWait(draft, options)) setWaitingChat(threadKey);
    const asked = () => own.asked ?? draft;
    const entry = await makeUnsentSend(asked, composerRef, options, () => own.isOver);
    own.asked = undefined;
    setWaitingChat((chat) => (chat === threadKey ? undefined : chat));
    if (!entry) return;
    const giveFilesBack = takeFiles(entry);
    const giveBack = own.isOver ? undefined : clearComposer(composer);
    if (!own.isOver) followOwnSend();
    await feedback.send(entry);

    const left = findUnsentSend(entry);
    if (left && isUnstored(left) && giveBack && !own.isOver) {
      discardUnsentSend(left);
      giveBack();
      giveFilesBack();
      return;
    }
    // Its bubble shows that it waits, and says nothing. Whatever else goes wrong has an alert.
    if (left?.state === "queued") announce(left.error ?? t("Could not reach the server"));
    else if (left) options.refresh().catch(() => {}); // the chat may be gone
  }

  function retry(entry: UnsentSend) {
    followOwnSend();
    if (!readOnly) void feedback.send(entry, true);
  }

  async function stop() {
    if (sending) return;
    setSending(true);
    await stopThread({ ...options, setError: feedback.setError });
    setSending(false);
  }

  return {
    ...reply,
    composerRef,
    sending,
    isWaiting: waitingChat !== undefined && waitingChat === threadKey,
    send,
    retry,
    stop,
    answer: (...answer) => answerThreadMessage({ ...options, markRead: markCaughtUp }, ...answer),
    react: (message, reaction) => reactToMessage(options, message, reaction),
    runSlashAction(id) {
      const settings = chatSettingsRoute(options);
      if (id !== "chat-settings") router.navigate(accountRoute(id));
      else if (settings) openInOwnSpace(settings);
    },
  };
}

const accountRoute = (id: SlashActionId): Href => ({
  pathname: "/account",
  params: id === "settings-usage" ? { focus: "usage" } : {},
});
