import type { ReactNode } from "react";
import { Modal, ScrollView, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useCloseOnLeave } from "../hooks/leaving.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { NativeSheet, useNativeSheet } from "./bottom-sheet.tsx";

export interface SheetOrPageProps {
  label: string;
  /** As tall as the window allows. */
  expanded?: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** A sheet, or a page of its own where the device has none. */
export function SheetOrPage(props: SheetOrPageProps) {
  const Sheet = useNativeSheet();
  if (Sheet === undefined) return null;
  return Sheet === null ? <Page {...props} /> : <NativeSheet Sheet={Sheet} {...props} />;
}

function Page({ label, onClose, children }: SheetOrPageProps) {
  const { background } = useMobileTokens();
  const { top, bottom } = useSafeAreaInsets();
  useCloseOnLeave(onClose);
  return (
    <Modal animationType="slide" aria-label={label} onRequestClose={onClose}>
      <View
        style={[
          styles.page,
          { backgroundColor: background, paddingTop: top + 12, paddingBottom: bottom },
        ]}
      >
        <ScrollView>{children}</ScrollView>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
