import type { ReactNode } from "react";
import { Modal, ScrollView, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { NativeSheet, useNativeSheet } from "#ui/controls/bottom-sheet.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

export interface RunErrorSheetContainerProps {
  label: string;
  /** As tall as the window allows. */
  expanded: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** A sheet, or a page of its own where the device has none. */
export function RunErrorSheetContainer(props: RunErrorSheetContainerProps) {
  const { label, expanded, onClose, children } = props;
  const Sheet = useNativeSheet();
  if (Sheet === undefined) return null;
  if (Sheet === null) return <PageContainer {...props} />;
  return (
    <NativeSheet Sheet={Sheet} label={label} expanded={expanded} onClose={onClose}>
      <View style={styles.content}>{children}</View>
    </NativeSheet>
  );
}

function PageContainer({ label, onClose, children }: RunErrorSheetContainerProps) {
  const { background } = useMobileTokens();
  const { top, bottom } = useSafeAreaInsets();
  return (
    <Modal animationType="slide" aria-label={label} onRequestClose={onClose}>
      <View
        style={[
          styles.page,
          { backgroundColor: background, paddingTop: top + 12, paddingBottom: bottom },
        ]}
      >
        <ScrollView contentContainerStyle={styles.content}>{children}</ScrollView>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  content: { gap: 16, paddingHorizontal: 20, paddingTop: 11, paddingBottom: 16 },
});
