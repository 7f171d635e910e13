import { dismissAlerts } from "#platform/controls/alert.tsx";
import { closeMessageActionSheet } from "./action-sheet.ts";
import { closeMessageMenu } from "./message-menu.ts";

/** Alerts, menus and action sheets lie above all screens, so a screen that is left closes them. */
export function dismissOverlays(): void {
  closeMessageMenu();
  closeMessageActionSheet();
  dismissAlerts();
}
