import { openModelSettings } from "#client/outbox/retry-triggers.ts";
import type { UnsentSend } from "#client/outbox/unsent-send.ts";
import { t, type Translate } from "#i18n/t.ts";
import type { AlertButton } from "#platform/controls/alert.tsx";
import { copyText } from "#platform/device/clipboard.ts";
import { isModelRequiredSendError } from "#shared/runs/send-errors.ts";

export interface FailedSend {
  attempt: UnsentSend;
  /** Whether the account still has no model. */
  needsModel?: boolean | null | undefined;
  /** Gets the entry to send, which may ask for its images to go as files. */
  onRetry: (entry: UnsentSend) => void;
  onDelete: (entry: UnsentSend) => void;
}

export const isRetryable = ({ state }: UnsentSend) => state === "failed" || state === "queued";

/** An error of the time before a model was connected says nothing any more. */
const lacksModel = ({ attempt, needsModel }: Pick<FailedSend, "attempt" | "needsModel">) =>
  isModelRequiredSendError(attempt.error) && needsModel !== false;

export function failedSendStatus(
  send: Pick<FailedSend, "attempt" | "needsModel">,
  translate: Translate,
): string {
  const { attempt } = send;
  if (attempt.state === "pending") return translate("Sending…");
  if (attempt.imageConfirmation) return translate("Not sent. Tap for options");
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
  const asksAboutImages = attempt.imageConfirmation === true;
  const tryAgain = { text: t("Try Again"), onPress: () => onRetry(attempt) };
  const buttons: AlertButton[] = [];
  // The others can still be sent, and an alert has room for three buttons.
  if (attempt.state === "refused" && attempt.payload.displayText) {
    buttons.push({ text: t("Copy"), onPress: () => void copyText(attempt.payload.displayText) });
  }
  if (lacksModel(send)) buttons.push({ text: t("Add Model"), onPress: openModelSettings });
  if (asksAboutImages) {
    const onPress = () => onRetry({ ...attempt, imageHandling: "file" });
    buttons.push({ text: t("Send as file"), onPress });
  }
  if (isRetryable(attempt) && !lacksModel(send) && !asksAboutImages) buttons.push(tryAgain);
  if (asksAboutImages && gesture === "tap") {
    buttons.push(tryAgain);
  } else {
    buttons.push({ text: t("Delete"), style: "destructive", onPress: () => onDelete(attempt) });
  }
  buttons.push({ text: t("Cancel"), style: "cancel" });
  return { message: explanation(attempt), buttons };
}
