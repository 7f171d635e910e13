/*
 * Draws the action sheet that the store in `action-sheet.ts` holds, and hands dismissals and
 * choices back to it. The request itself goes along with each callback, so one that comes late
 * from a replaced sheet can't touch its successor.
 */
import { useEffect, useSyncExternalStore } from "react";
import { ActionSheet } from "#platform/controls/action-sheet.tsx";
import { tokensForAppearance } from "../theme/tokens.ts";
import {
  dismissMessageActionSheet,
  getMessageActionSheet,
  isMessageActionSheetAvailable,
  mountMessageActionSheetHost,
  selectMessageActionSheet,
  subscribeMessageActionSheet,
} from "./action-sheet.ts";

/** Stands once in the root layout, above every screen. */
export const MessageActionSheetHost = () =>
  isMessageActionSheetAvailable() ? <AndroidMessageActionSheetHost /> : null;

function AndroidMessageActionSheetHost() {
  const request = useSyncExternalStore(
    subscribeMessageActionSheet,
    getMessageActionSheet,
    getMessageActionSheet,
  );
  // Until this has run, `showMessageActionSheet` returns false and callers fall back to alerts.
  // The returned cleanup marks the host as gone and drops the open request.
  useEffect(mountMessageActionSheetHost, []);
  if (!request) return null;
  const { title, actions, selected, colorScheme } = request;
  // The request names its own colour scheme, so the sheet needn't follow the app's theme.
  const tokens = tokensForAppearance(colorScheme);
  return (
    <ActionSheet
      title={title}
      choices={actions.map(({ text }) => text)}
      selected={selected}
      colorScheme={colorScheme}
      colors={{
        container: tokens.card,
        text: tokens.foreground,
        scrim: tokens.overlay,
        grip: tokens.mutedForeground,
        accent: tokens.primary,
      }}
      onDismiss={() => dismissMessageActionSheet(request)}
      onChoose={(index, hide) => void selectMessageActionSheet(request, index, hide)}
    />
  );
}
