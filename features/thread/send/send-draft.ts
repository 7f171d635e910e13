import { prepareUnsentSends } from "#client/outbox/outbox-scope.ts";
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
}

type Chat = Pick<ThreadSendOptions, "botId" | "groupId" | "threadKey">;

/** Nothing when there is nothing to send. */
export function readDraft(
  composer: ComposerHandle,
  { threadKey, attachments }: ThreadSendOptions,
): ReadyDraft | undefined {
  const files = attachmentsForThread(attachments.pendingAttachments, threadKey);
  return planDraft(composer.snapshot(), files);
}

function planDraft(snapshot: ComposerSnapshot, files: ReadyDraft["files"]) {
  const { promptText: text, mentions } = snapshot;
  const plan = resolveComposerSendPlan({ text, mentions, hasAttachments: files.length > 0 });
  return plan.isNoOp ? undefined : { snapshot, plan, files };
}

export const isBeingRead = ({ files }: ReadyDraft): boolean => files.some(({ isBusy }) => isBusy);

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
 * Makes the message for the outbox. Nothing when that fails, or when the draft has moved on. Someone
 * who has left the chat meanwhile can't see that, so their message goes as it was.
 */
export async function makeUnsentSend(
  draft: ReadyDraft,
  composer: Cell<ComposerHandle | null>,
  { replyTarget, replyQuote }: Pick<ReplyState, "replyTarget" | "replyQuote">,
  { feedback, isCurrentTarget, attachments, ...chat }: ThreadSendOptions,
  hasLeft: () => boolean,
): Promise<UnsentSend | undefined> {
  try {
    const files = isBeingRead(draft) ? await attachments.whenRead(draft.files) : draft.files;
    await prepareUnsentSends();
    // The handle from before the wait still tells of the reply and the files of that moment.
    const isUnchanged =
      files.length === draft.files.length &&
      settleComposer(draft.snapshot, composer.current?.snapshot()).clearComposer &&
      isCurrentTarget(chat.botId, chat.groupId);
    const ready = isUnchanged || hasLeft() ? planDraft(draft.snapshot, files) : undefined;
    return ready && feedback.sendAttempt(payloadOf(ready, { replyTarget, replyQuote }, chat));
  } catch (error) {
    showAlert(t("Failed to send message"), sendErrorText(error)); // it is still in the composer
    return undefined;
  }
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
