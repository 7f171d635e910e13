import { t } from "#i18n/t.ts";
import { askAlert } from "#platform/controls/alert.tsx";

interface DestructiveQuestion {
  title: string;
  message?: string;
  /** The label of the button that goes ahead, such as "Delete". */
  action: string;
}

/** Asks before something that can't be undone. False for "Cancel" and for a dismissed alert. */
export async function confirmDestructive({ title, message = "", action }: DestructiveQuestion) {
  const pressed = await askAlert(
    title,
    message,
    [
      { text: t("Cancel"), style: "cancel" },
      { text: action, style: "destructive" },
    ],
    { cancelable: true },
  );
  return pressed === 1;
}
