import { BottomSheet } from "@expo/ui/community/bottom-sheet";
import type { SheetProps } from "./bottom-sheet.tsx";

/** Compose's own sheet, for phones. */
export const MaterialSheet = ({ backgroundColor, grip, onClose, children }: SheetProps) => (
  <BottomSheet
    enableDynamicSizing
    enablePanDownToClose
    handleComponent={null}
    backgroundStyle={{ backgroundColor }}
    onClose={onClose}
  >
    {grip}
    {children}
  </BottomSheet>
);
