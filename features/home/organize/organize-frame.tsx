/*
 * Chooses the container for the organize content. A wide window with a pressed point gets a menu
 * at that point. Otherwise OrganizePanel adds a Cancel button and uses the native sheet, or
 * BottomPanel where the device has none. The same onClose is handed to whichever container is
 * used, and the parent ends the display by no longer rendering the frame.
 */
import { type ReactNode, useState } from "react";
import {
  KeyboardAvoidingView,
  Modal,
  Pressable,
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
} from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useI18n } from "#i18n/t.ts";
import type { Point } from "#platform/input/pressed-point.ts";
import { NativeSheet, useNativeSheet } from "#ui/controls/bottom-sheet.tsx";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { useCloseOnLeave } from "#ui/hooks/leaving.ts";
import { MenuBlock, PointMenu } from "#ui/overlays/point-menu.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { WIDE_WINDOW } from "#ui/theme/wide-window.ts";

export interface OrganizeFrameProps {
  label: string;
  /** The pressed point, where there is one. */
  anchor: Point | undefined;
  onClose: () => void;
  children: ReactNode;
}

/** A menu at the pointer in a wide window of a browser, else a sheet. */
export function OrganizeFrame({ anchor, ...props }: OrganizeFrameProps) {
  const { width } = useWindowDimensions();
  // Decided on the first render and then kept, because useState ignores later initial values.
  // Resizing the window across WIDE_WINDOW therefore doesn't swap the container, which would
  // remount the children and lose their state.
  const [menuAnchor] = useState(width >= WIDE_WINDOW ? anchor : undefined);
  // Without a pressed point a menu has no place to open, so even a wide window falls through to
  // the sheet.
  if (!menuAnchor) return <OrganizePanel {...props} />;
  return (
    <PointMenu label={props.label} anchor={menuAnchor} onClose={props.onClose}>
      <MenuBlock style={styles.menu}>{props.children}</MenuBlock>
    </PointMenu>
  );
}

type PanelProps = Omit<OrganizeFrameProps, "anchor">;

/** The platform's bottom sheet, or a panel like it where the device has none. */
function OrganizePanel({ children, ...props }: PanelProps) {
  const { t } = useI18n();
  const Sheet = useNativeSheet();
  const content = (
    <View style={styles.content}>
      {children}
      <View style={styles.foot}>
        <NativeActionButton
          label={t("Cancel")}
          prominence="secondary"
          fill
          onPress={props.onClose}
        />
      </View>
    </View>
  );
  // undefined and null must stay apart. Only null says that the device has no sheet and leads to
  // the panel; undefined renders nothing for the time being. A loose check for either would show
  // the wrong container.
  if (Sheet === undefined) return null;
  if (Sheet === null) return <BottomPanel {...props}>{content}</BottomPanel>;
  return (
    <NativeSheet Sheet={Sheet} {...props}>
      {content}
    </NativeSheet>
  );
}

function BottomPanel({ label, onClose, children }: PanelProps) {
  const { t } = useI18n();
  const { card, overlay } = useMobileTokens();
  const { bottom } = useSafeAreaInsets();
  // Closing has further triggers below: a press on the backdrop, and onRequestClose, which Android
  // calls for its back button.
  useCloseOnLeave(onClose);
  // The backdrop comes before the panel and so lies behind it, which keeps presses on the panel
  // from closing it. With taps set to "handled", a button in the panel reacts to the first tap
  // while the keyboard is open, instead of that tap only hiding the keyboard.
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
          <ScrollView keyboardShouldPersistTaps="handled">{children}</ScrollView>
        </View>
      </KeyboardAvoidingView>
    </Modal>
  );
}

/**
 * The panel's height limit leaves a strip of backdrop free to press. Longer content scrolls inside
 * the panel.
 */
const styles = StyleSheet.create({
  menu: { padding: 8 },
  content: { paddingHorizontal: 8, paddingBottom: 20 },
  foot: { paddingHorizontal: 12, paddingTop: 12 },
  window: { flex: 1, justifyContent: "flex-end" },
  panel: { maxHeight: "82%", paddingTop: 12, borderTopLeftRadius: 22, borderTopRightRadius: 22 },
});
