/*
 * Asks before a section is deleted, naming it in the title. Only the destructive button calls
 * onConfirm; cancelling does nothing further.
 */
import type { Translate } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";

export function confirmDeleteSection(
  { name }: { name: string },
  t: Translate,
  onConfirm: () => void,
): void {
  showAlert(
    t("Delete {name}?", { name }),
    t("Its bots and groups are kept and leave the section."),
    [
      { text: t("Cancel"), style: "cancel" },
      { text: t("Delete"), style: "destructive", onPress: onConfirm },
    ],
  );
}
