import { type ReactNode, useState } from "react";
import {
  Modal,
  Pressable,
  ScrollView,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useI18n } from "#i18n/t.ts";
import { menuKeys } from "#platform/controls/menu-keys.ts";
import { deviceLocale } from "#platform/device/locale.ts";
import type { Point } from "#platform/input/pressed-point.ts";
import { useFocusReturn } from "#platform/input/use-focus-return.ts";
import { withoutPressLook } from "#platform/look/page-look.ts";
import { useLeaving } from "../hooks/leaving.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { messageMenuPlacement } from "./message-menu.ts";

interface PointMenuProps {
  label: string;
  anchor: Point;
  /** Of menu items alone. Without it the blocks may hold anything, such as a field. */
  role?: "menu";
  onClose: () => void;
  /** Of blocks. */
  children: ReactNode;
}

/** Opens above every screen, over the point that was pressed. */
export function PointMenu({ label, anchor, role, onClose, children }: PointMenuProps) {
  const { t } = useI18n();
  const { overlay } = useMobileTokens();
  const { width, height } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const [measuredHeight, setMeasuredHeight] = useState(0);
  const { left, top, menuWidth, maxHeight } = messageMenuPlacement({
    width,
    height,
    insets,
    anchor,
    measuredHeight,
    maxWidth: 340,
  });
  // A phone that lays out from the right takes "left" for the other side, but never "start".
  const start = deviceLocale.isRightToLeft() ? width - left - menuWidth : left;
  useFocusReturn();
  useLeaving(onClose);

  return (
    <Modal
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      aria-label={label}
      onRequestClose={onClose}
    >
      {/* Before the backdrop, so that the focus starts in the menu. */}
      <View
        role={role}
        aria-label={role && label}
        {...menuKeys}
        onLayout={({ nativeEvent }) => setMeasuredHeight(nativeEvent.layout.height)}
        style={[
          styles.menu,
          { start, top, width: menuWidth, maxHeight, opacity: measuredHeight > 0 ? 1 : 0 },
        ]}
      >
        <ScrollView
          bounces={false}
          keyboardShouldPersistTaps="handled"
          style={{ maxHeight }}
          contentContainerStyle={styles.blocks}
        >
          {children}
        </ScrollView>
      </View>
      <Pressable
        {...withoutPressLook}
        accessibilityRole="button"
        accessibilityLabel={t("Cancel")}
        onPress={onClose}
        style={[StyleSheet.absoluteFill, styles.backdrop, { backgroundColor: overlay }]}
      />
    </Modal>
  );
}

interface MenuBlockProps {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function MenuBlock({ style, children }: MenuBlockProps) {
  const { card, glassStroke } = useMobileTokens();
  // In the dark theme bubbles have the same fill, so only the edge tells the menu from them.
  const surface = { backgroundColor: card, borderColor: glassStroke };
  return <View style={[styles.block, surface, style]}>{children}</View>;
}

const styles = StyleSheet.create({
  backdrop: { zIndex: 0, cursor: "auto" },
  menu: { position: "absolute", zIndex: 1 },
  blocks: { gap: 10 },
  block: { overflow: "hidden", borderWidth: 1, borderRadius: 18 },
});
