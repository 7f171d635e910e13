import { useState, useSyncExternalStore } from "react";
import {
  Modal,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useI18n } from "#i18n/t.ts";
import { menuKeys } from "#platform/controls/menu-keys.ts";
import { deviceLocale } from "#platform/device/locale.ts";
import { useFocusReturn } from "#platform/input/use-focus-return.ts";
import { withoutPressLook } from "#platform/look/page-look.ts";
import { NativeSymbol } from "../controls/symbol.tsx";
import { useMobileTokens } from "../theme/appearance.ts";
import type { DesignTokens } from "../theme/tokens.ts";
import {
  closeMessageMenu,
  getMessageMenu,
  type MessageMenu,
  type MessageMenuItem,
  messageMenuPlacement,
  subscribeMessageMenu,
} from "./message-menu.ts";

/** Stands once in the root layout, above every screen. */
export function MessageMenuHost() {
  const menu = useSyncExternalStore(subscribeMessageMenu, getMessageMenu, getMessageMenu);
  return menu ? <OpenMenu menu={menu} /> : null;
}

function OpenMenu({ menu }: { menu: MessageMenu }) {
  const { t } = useI18n();
  const tokens = useMobileTokens();
  const { width, height } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const [measuredHeight, setMeasuredHeight] = useState(0);
  const { anchor, reactions, groups } = menu;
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

  return (
    <Modal
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      aria-label={t("Message actions")}
      onRequestClose={closeMessageMenu}
    >
      {/* Before the backdrop, so that the focus starts in the menu. */}
      <View
        role="menu"
        aria-label={t("Message actions")}
        {...menuKeys}
        onLayout={({ nativeEvent }) => setMeasuredHeight(nativeEvent.layout.height)}
        style={[
          styles.menu,
          { start, top, width: menuWidth, maxHeight, opacity: measuredHeight > 0 ? 1 : 0 },
        ]}
      >
        <ScrollView bounces={false} style={{ maxHeight }} contentContainerStyle={styles.blocks}>
          {reactions.length > 0 ? (
            <View style={[styles.reactions, surface(tokens)]}>
              {reactions.map(({ emoji, onPress }) => (
                <Pressable
                  key={emoji}
                  accessibilityRole="menuitem"
                  accessibilityLabel={emoji}
                  onPress={() => choose(onPress)}
                  style={({ pressed }) => [
                    styles.reaction,
                    { backgroundColor: pressed ? tokens.accent : tokens.muted },
                  ]}
                >
                  <Text style={[styles.emoji, { color: tokens.foreground }]}>{emoji}</Text>
                </Pressable>
              ))}
            </View>
          ) : null}
          {groups
            .filter((items) => items.length > 0)
            .map((items) => (
              <Group key={items[0]?.name} items={items} />
            ))}
        </ScrollView>
      </View>
      <Pressable
        {...withoutPressLook}
        accessibilityRole="button"
        accessibilityLabel={t("Cancel")}
        onPress={closeMessageMenu}
        style={[StyleSheet.absoluteFill, styles.backdrop, { backgroundColor: tokens.overlay }]}
      />
    </Modal>
  );
}

/** In the dark theme bubbles have the same fill, so only the edge tells the menu from them. */
const surface = ({ card, glassStroke }: DesignTokens) => ({
  backgroundColor: card,
  borderColor: glassStroke,
  borderWidth: 1,
});

function choose(onPress: () => void) {
  closeMessageMenu();
  onPress();
}

function Group({ items }: { items: MessageMenuItem[] }) {
  const tokens = useMobileTokens();
  return (
    <View style={[styles.group, surface(tokens)]}>
      {items.map(({ name, text, icon, onPress }, index) => (
        <Pressable
          key={name}
          accessibilityRole="menuitem"
          onPress={() => choose(onPress)}
          style={({ pressed }) => [
            styles.item,
            index > 0 && { borderColor: tokens.border, borderTopWidth: StyleSheet.hairlineWidth },
            pressed && { backgroundColor: tokens.accent }, // in the dark theme `muted` is the menu's own fill
          ]}
        >
          <NativeSymbol android={icon} size={20} />
          <Text style={[styles.itemText, { color: tokens.foreground }]}>{text}</Text>
        </Pressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  backdrop: { zIndex: 0, cursor: "auto" },
  menu: { position: "absolute", zIndex: 1 },
  blocks: { gap: 10 },
  reactions: {
    flexDirection: "row",
    flexWrap: "wrap",
    justifyContent: "space-evenly",
    // Six of them fit into a window of 320 points.
    paddingHorizontal: 4,
    paddingVertical: 7,
    borderRadius: 30,
  },
  reaction: {
    width: 44,
    height: 44,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 22,
  },
  emoji: { fontSize: 24 },
  group: { overflow: "hidden", borderRadius: 18 },
  item: {
    flexDirection: "row",
    alignItems: "center",
    gap: 14,
    paddingHorizontal: 18,
    paddingVertical: 14,
    outlineOffset: -2,
  },
  itemText: { flex: 1, fontSize: 16 },
});
