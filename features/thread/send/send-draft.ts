import { currentOutboxScope, prepareUnsentSends } from "#client/outbox/outbox-scope.ts";
import { outboxEpoch } from "#client/outbox/outbox.ts";
import { sendErrorText } from "#client/outbox/retry-triggers.ts";
import { settleComposer } from "#client/outbox/thread-feedback.ts";
import type { UnsentSend, UnsentSendPayload } from "#client/outbox/unsent-send.ts";
import { previewMessageText } from "#features/messages/presentation/preview-text.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { attachmentsForThread } from "#shared/composer/attachments.ts";
import { type ComposerSendPlan, resolveComposerSendPlan } from "#shared/composer/send-plan.ts";
import type { ComposerHandle, ComposerSnapshot, PendingAttachment } from "../composer/types.ts";
import type { Cell } from "../history/types.ts";
import { findSwitchTarget } from "./switch-target.ts";
import type { ReplyState, ThreadSendOptions } from "./types.ts";

export interface ReadyDraft {
  snapshot: ComposerSnapshot;
  plan: ComposerSendPlan;
  files: readonly PendingAttachment[];
  reply: Pick<ReplyState, "replyTarget" | "replyQuote">;
}

type Chat = Pick<ThreadSendOptions, "botId" | "groupId" | "threadKey">;

/** Nothing when there is nothing to send. */
export function readDraft(
  composer: ComposerHandle,
  { replyTarget, replyQuote }: ReadyDraft["reply"],
  { threadKey, attachments }: ThreadSendOptions,
): ReadyDraft | undefined {
  const files = attachmentsForThread(attachments.pendingAttachments, threadKey);
  return planDraft({ snapshot: composer.snapshot(), files, reply: { replyTarget, replyQuote } });
}

function planDraft(draft: Omit<ReadyDraft, "plan">): ReadyDraft | undefined {
  const { promptText: text, mentions } = draft.snapshot;
  const plan = resolveComposerSendPlan({ text, mentions, hasAttachments: draft.files.length > 0 });
  return plan.isNoOp ? undefined : { ...draft, plan };
}

/** By chat, its last message that still waits for files. The next one there may not overtake it. */
const waiting = new Map<string | undefined, Promise<unknown>>();

export const mustWait = ({ files }: ReadyDraft, { threadKey }: Chat): boolean =>
  waiting.has(threadKey) || files.some(({ isBusy }) => isBusy);

/** "Take me to Ada" opens Ada's chat, unless more was meant than these words. */
export function findAskedBot(
  { plan, files }: ReadyDraft,
  { botId, mentionBotsRef }: ThreadSendOptions,
): { id: string; name: string } | undefined {
  const isMore = files.length > 0 || plan.shouldRunRoutines || plan.shouldOpenGroup;
  if (!botId || isMore) return undefined;
  const bot = findSwitchTarget(plan.trimmed, mentionBotsRef.current);
  return bot?.id === botId ? undefined : bot;
}

/**
 * Makes the message for the outbox, of the draft for which Send was pressed last. Nothing when that
 * fails, or when the draft has moved on. Someone who has left the chat meanwhile can't see that, so
 * their message goes as it was.
 */
export function makeUnsentSend(
  asked: () => ReadyDraft,
  composer: Cell<ComposerHandle | null>,
  options: ThreadSendOptions,
  hasLeft: () => boolean,
): Promise<UnsentSend | undefined> {
  const { threadKey } = options;
  const making = make(asked, composer, options, hasLeft, waiting.get(threadKey));
  if (mustWait(asked(), options)) {
    waiting.set(threadKey, making);
    void making.then(() => waiting.get(threadKey) === making && waiting.delete(threadKey));
  }
  return making;
}

async function make(
  asked: () => ReadyDraft,
  composer: Cell<ComposerHandle | null>,
  { feedback, isCurrentTarget, attachments, ...chat }: ThreadSendOptions,
  hasLeft: () => boolean,
  earlier: Promise<unknown> | undefined,
): Promise<UnsentSend | undefined> {
  try {
    await prepareUnsentSends();
    const epoch = outboxEpoch();
    const spaceId = currentOutboxScope()?.spaceId ?? null; // another may be selected by the end
    if (earlier) await earlier;
    let draft: ReadyDraft;
    let files: ReadyDraft["files"];
    do {
      draft = asked();
      files = draft.files.some(({ isBusy }) => isBusy)
        ? await attachments.whenRead(draft.files)
        : draft.files;
    } while (draft !== asked());
    if (epoch !== outboxEpoch()) return undefined; // its person has signed out
    // The handle from before the wait still tells of the reply and the files of that moment.
    const isUnchanged =
      files.length === draft.files.length &&
      settleComposer(draft.snapshot, composer.current?.snapshot()).clearComposer &&
      isCurrentTarget(chat.botId, chat.groupId);
    const ready = isUnchanged || hasLeft() ? planDraft({ ...draft, files }) : undefined;
    return ready && { ...feedback.sendAttempt(payloadOf(ready, chat)), spaceId };
  } catch (error) {
    showAlert(t("Failed to send message"), sendErrorText(error)); // it is still in the composer
    return undefined;
  }
}

function payloadOf(
  { snapshot, plan, files, reply: { replyTarget, replyQuote } }: ReadyDraft,
  { botId, groupId, threadKey = "" }: Chat,
): UnsentSendPayload {
  const reroutedToGroup = plan.rerouteGroupId !== null && plan.rerouteGroupId !== groupId;
  return {
    originThreadKey: threadKey,
    displayText: snapshot.promptText,
    replyPreview: replyQuote || (replyTarget && previewMessageText(replyTarget, t)),
    initialBotTarget: botId,
    botTarget: reroutedToGroup ? undefined : botId,
    groupTarget: plan.rerouteGroupId ?? groupId,
    reroutedToGroup,
    plan,
    attachments: files.map(({ threadKey: _, ...file }) => file),
    replyTargetId: replyTarget?.id,
    replyQuote,
  };
}
