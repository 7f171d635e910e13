/*
 * Turns what stands in the composer into an entry for the outbox. readDraft takes the text, plan,
 * files and reply at one moment, and the other steps work from that draft, not from the live
 * composer. findAskedBot tells whether the words merely ask for another bot's chat, while
 * makeUnsentSend prepares the outbox, checks that the composer hasn't moved on and hands over the
 * payload.
 */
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

/**
 * What was there when the draft was read. The reply is kept with it, so a target chosen later
 * doesn't slip into this message.
 */
interface ReadyDraft {
  snapshot: ComposerSnapshot;
  plan: ComposerSendPlan;
  files: readonly PendingAttachment[];
  reply: Pick<ReplyState, "replyTarget" | "replyQuote">;
}

/** Nothing when there is nothing to send. */
export function readDraft(
  composer: ComposerHandle,
  reply: ReadyDraft["reply"],
  { threadKey, attachments }: ThreadSendOptions,
): ReadyDraft | undefined {
  const snapshot = composer.snapshot();
  const files = attachmentsForThread(attachments.pendingAttachments, threadKey);
  const { promptText: text, mentions } = snapshot;
  const plan = resolveComposerSendPlan({ text, mentions, hasAttachments: files.length > 0 });
  return plan.isNoOp ? undefined : { snapshot, plan, files, reply };
}

/** "Take me to Ada" opens Ada's chat, unless more was meant than these words. */
export function findAskedBot(
  { plan, files }: ReadyDraft,
  { botId, mentionBotsRef }: ThreadSendOptions,
): { id: string; name: string } | undefined {
  // With a file, a routine or a group in the draft, "Take me to Bob" is sent as a message.
  const isMore = files.length > 0 || plan.shouldRunRoutines || plan.shouldOpenGroup;
  if (!botId || isMore) return undefined;
  const bot = findSwitchTarget(plan.trimmed, mentionBotsRef.current);
  // Asking for the bot whose chat is already open isn't a switch either.
  return bot?.id === botId ? undefined : bot;
}

/**
 * Makes the message for the outbox. Nothing when that fails, or when the person has already gone on
 * writing: it is still in the composer then.
 */
export async function makeUnsentSend(
  draft: ReadyDraft,
  composer: Cell<ComposerHandle | null>,
  options: ThreadSendOptions,
): Promise<UnsentSend | undefined> {
  try {
    // Stands inside the try so that a failure here is shown in the alert too. The person can type
    // during this wait, which is why the composer is read again after it.
    await prepareUnsentSends();
    const now = composer.current?.snapshot(); // nothing once the chat was left
    if (now && !settleComposer(draft.snapshot, now).clearComposer) return undefined;
    return options.feedback.sendAttempt(payloadOf(draft, options));
  } catch (error) {
    showAlert(t("Failed to send message"), sendErrorText(error));
    return undefined;
  }
}

function payloadOf(
  { snapshot, plan, files, reply: { replyTarget, replyQuote } }: ReadyDraft,
  { botId, groupId, threadKey = "" }: ThreadSendOptions,
): UnsentSendPayload {
  // In a bot's chat, a plan for group "g1" gives true: the group becomes the target and botTarget
  // stays empty, while initialBotTarget keeps the bot that was left. In "g1" itself it gives
  // false.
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
