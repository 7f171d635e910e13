import { BottomSheet } from "@expo/ui/community/bottom-sheet";
import { StyleSheet, View } from "react-native";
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
    <View style={styles.content}>{children}</View>
  </BottomSheet>
);

// Android draws no wider sheet than this. The library lays out what is in it as wide as the window,
// and lets it stick out at both sides.
const styles = StyleSheet.create({
  content: { width: "100%", maxWidth: 640, alignSelf: "center" },
});
