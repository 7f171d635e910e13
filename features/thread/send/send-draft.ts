import { errorText } from "#client/errors/error-text.ts";
import { prepareUnsentSends } from "#client/outbox/outbox-scope.ts";
import { settleComposer } from "#client/outbox/thread-feedback.ts";
import {
  isOutboxStorageFailure,
  type UnsentSend,
  type UnsentSendPayload,
} from "#client/outbox/unsent-send.ts";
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
}

type Chat = Pick<ThreadSendOptions, "botId" | "groupId" | "threadKey">;

/** Nothing when there is nothing to send. */
export function readDraft(
  composer: ComposerHandle,
  { threadKey, attachments }: ThreadSendOptions,
): ReadyDraft | undefined {
  const snapshot = composer.snapshot();
  const files = attachmentsForThread(attachments.pendingAttachments, threadKey);
  const { promptText: text, mentions } = snapshot;
  const plan = resolveComposerSendPlan({ text, mentions, hasAttachments: files.length > 0 });
  return plan.isNoOp ? undefined : { snapshot, plan, files };
}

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

/** Makes the message for the outbox. Nothing when that fails, or when the draft has moved on. */
export async function makeUnsentSend(
  draft: ReadyDraft,
  composer: Cell<ComposerHandle | null>,
  { replyTarget, replyQuote }: Pick<ReplyState, "replyTarget" | "replyQuote">,
  { feedback, isCurrentTarget, ...chat }: ThreadSendOptions,
): Promise<UnsentSend | undefined> {
  try {
    await prepareUnsentSends();
    // The handle from before the wait still tells of the reply and the files of that moment.
    const isUnchanged = settleComposer(draft.snapshot, composer.current?.snapshot()).clearComposer;
    if (!isUnchanged || !isCurrentTarget(chat.botId, chat.groupId)) return undefined;
    return feedback.sendAttempt(payloadOf(draft, { replyTarget, replyQuote }, chat));
  } catch (error) {
    tellNotQueued(error);
    return undefined;
  }
}

/** The message is still, or again, in the composer. */
export function tellNotQueued(error: unknown): void {
  const detail = isOutboxStorageFailure(error)
    ? t("This device could not store the message. Free up some space and try again.")
    : errorText(error);
  showAlert(t("Failed to send message"), detail);
}

function payloadOf(
  { snapshot, plan, files }: ReadyDraft,
  { replyTarget, replyQuote }: Pick<ReplyState, "replyTarget" | "replyQuote">,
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
