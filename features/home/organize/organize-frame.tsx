import type { ReactNode } from "react";
import { KeyboardAvoidingView, Modal, Pressable, ScrollView, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useI18n } from "#i18n/t.ts";
import { NativeSheet, useNativeSheet } from "#ui/controls/bottom-sheet.tsx";
import { useCloseOnLeave } from "#ui/hooks/leaving.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";

interface OrganizeFrameProps {
  label: string;
  onClose: () => void;
  children: ReactNode;
}

/** The platform's bottom sheet, or a panel like it where the device has none. */
export function OrganizeFrame(props: OrganizeFrameProps) {
  const Sheet = useNativeSheet();
  if (Sheet === undefined) return null;
  if (Sheet === null) return <BottomPanel {...props} />;
  return (
    <NativeSheet Sheet={Sheet} label={props.label} onClose={props.onClose}>
      <View style={styles.content}>{props.children}</View>
    </NativeSheet>
  );
}

function BottomPanel({ label, onClose, children }: OrganizeFrameProps) {
  const { t } = useI18n();
  const { card, overlay } = useMobileTokens();
  const { bottom } = useSafeAreaInsets();
  useCloseOnLeave(onClose);
  return (
    <Modal transparent animationType="fade" aria-label={label} onRequestClose={onClose}>
      <KeyboardAvoidingView behavior="padding" style={styles.window}>
        <Pressable
          role="button"
          aria-label={t("Close chat organization")}
          onPress={onClose}
          style={[StyleSheet.absoluteFill, { backgroundColor: overlay }]}
        />
        <View style={[styles.panel, { backgroundColor: card, paddingBottom: bottom }]}>
          <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
            {children}
          </ScrollView>
        </View>
      </KeyboardAvoidingView>
    </Modal>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: 8, paddingBottom: 20 },
  window: { flex: 1, justifyContent: "flex-end" },
  panel: { maxHeight: "82%", paddingTop: 12, borderTopLeftRadius: 22, borderTopRightRadius: 22 },
});
