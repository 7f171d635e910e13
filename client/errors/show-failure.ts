import { t } from "#i18n/t.ts";
import { type AlertButton, showAlert } from "#platform/controls/alert.tsx";
import { errorText } from "./error-text.ts";

/** Says in an alert what has failed, and why. */
export const showFailure = (title: string, failure: unknown, buttons?: AlertButton[]): void =>
  showAlert(title, errorText(failure, t("Try again.")), buttons);
