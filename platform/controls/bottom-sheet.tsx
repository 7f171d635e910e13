import type { ComponentType, ReactNode } from "react";
import { isComposeViewAvailable } from "#platform/controls/compose-views.ts";

export interface SheetProps {
  label?: string;
  backgroundColor: string;
  /** What shows that the sheet can be dragged down. */
  grip: ReactNode;
  /** The sheet has closed, by whatever way. */
  onClose: () => void;
  children: ReactNode;
}

/** Open as long as it is mounted, and as tall as what it holds. */
export type Sheet = ComponentType<SheetProps>;

const views = ["HostView", "ModalBottomSheetView", "SlotView", "RNHostView"];

/** Null where the device has none. */
export function loadSheet(): Sheet | Promise<Sheet | null> | null {
  if (!views.every(isComposeViewAvailable)) return null;
  return import("./material-sheet.tsx").then(
    ({ MaterialSheet }) => MaterialSheet,
    () => null,
  );
}
