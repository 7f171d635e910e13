import { isUnstored } from "#client/outbox/outbox.ts";
import { openModelSettings } from "#client/outbox/retry-triggers.ts";
import type { UnsentSend } from "#client/outbox/unsent-send.ts";
import { t, type Translate } from "#i18n/t.ts";
import type { AlertButton } from "#platform/controls/alert.tsx";
import { copyText } from "#platform/device/clipboard.ts";
import { isModelRequiredSendError } from "#shared/runs/send-errors.ts";

export interface FailedSend {
  attempt: UnsentSend;
  /** It leaves by itself. Until then it can be taken back. */
  isNextInLine?: boolean;
  /** Whether the account still has no model. */
  needsModel?: boolean | null | undefined;
  /** Gets the entry to send, which may ask for its images to go as files. */
  onRetry: (entry: UnsentSend) => void;
  onDelete: (entry: UnsentSend) => void;
}

export function isRetryable({ state, payload }: UnsentSend): boolean {
  const hasContent = payload.displayText !== "" || payload.attachments.length > 0;
  return hasContent && (state === "failed" || state === "queued");
}

const lacksFiles = (attempt: UnsentSend) => attempt.missing !== undefined && isRetryable(attempt);

/** A tap alone doesn't say what the person wants. */
export const needsChoice = (attempt: UnsentSend): boolean =>
  attempt.imageConfirmation === true || lacksFiles(attempt);

/** An error of the time before a model was connected says nothing any more. */
const lacksModel = ({ attempt, needsModel }: Pick<FailedSend, "attempt" | "needsModel">) =>
  isModelRequiredSendError(attempt.error) && needsModel !== false;

export function failedSendStatus(
  send: Pick<FailedSend, "attempt" | "isNextInLine" | "needsModel">,
  translate: Translate,
): string {
  const { attempt } = send;
  if (attempt.state === "pending") return translate("Sending…");
  if (send.isNextInLine) return translate("Sending… Tap for options");
  if (needsChoice(attempt)) return translate("Not sent. Tap for options");
  if (lacksModel(send)) return translate("Not sent. No model");
  return translate(isRetryable(attempt) ? "Not sent. Tap to retry" : "Not sent");
}

function explanation({ error, imageConfirmation }: UnsentSend): string | undefined {
  if (isModelRequiredSendError(error)) return undefined;
  if (!imageConfirmation) return error;
  const consequence = t("The bot can use the file but won't see the picture.");
  return error ? `${error}\n\n${consequence}` : consequence;
}

/** What can be done about a message that has not gone out. A tap never offers to delete pictures. */
export function failedSendOptions(
  send: FailedSend,
  gesture: "tap" | "long press",
): { message: string | undefined; buttons: AlertButton[] } {
  const { attempt, onRetry, onDelete } = send;
  const { displayText } = attempt.payload;
  const asksAboutImages = attempt.imageConfirmation === true;
  const tryAgain = { text: t("Try Again"), onPress: () => onRetry(attempt) };
  // An alert has room for three buttons, and what can still be sent leaves after a tap.
  const offersCopy =
    attempt.state === "refused" ||
    send.isNextInLine ||
    (gesture === "long press" && (lacksFiles(attempt) || isUnstored(attempt)));
  const buttons: AlertButton[] = [];
  if (offersCopy && displayText) {
    buttons.push({ text: t("Copy"), onPress: () => void copyText(displayText) });
  } else if (lacksFiles(attempt)) {
    buttons.push({ text: t("Send the rest"), onPress: () => onRetry(attempt) });
  } else if (lacksModel(send)) {
    buttons.push({ text: t("Add Model"), onPress: openModelSettings });
  } else if (asksAboutImages) {
    const onPress = () => onRetry({ ...attempt, imageHandling: "file" });
    buttons.push({ text: t("Send as file"), onPress });
  } else if (isRetryable(attempt) && !send.isNextInLine) {
    buttons.push(tryAgain);
  }
  if (asksAboutImages && gesture === "tap") {
    buttons.push(tryAgain);
  } else {
    buttons.push({ text: t("Delete"), style: "destructive", onPress: () => onDelete(attempt) });
  }
  buttons.push({ text: t("Cancel"), style: "cancel" });
  return { message: explanation(attempt), buttons };
}
