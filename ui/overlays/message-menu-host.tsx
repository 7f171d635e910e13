/*
 * Draws the message menu that the store in `message-menu.ts` holds, or nothing when it is empty.
 * `PointMenu` gets the pressed point, and the content is a row of reactions followed by one block
 * for each group of items. Every choice goes through `choose`, which empties the store and so
 * takes the menu away.
 */
import { useSyncExternalStore } from "react";
import { Pressable, StyleSheet, Text } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { NativeSymbol } from "../controls/symbol.tsx";
import { useMobileTokens } from "../theme/appearance.ts";
import {
  closeMessageMenu,
  getMessageMenu,
  type MessageMenu,
  type MessageMenuItem,
  subscribeMessageMenu,
} from "./message-menu.ts";
import { MenuBlock, PointMenu } from "./point-menu.tsx";

/** Stands once in the root layout, above every screen. */
export function MessageMenuHost() {
  const menu = useSyncExternalStore(subscribeMessageMenu, getMessageMenu, getMessageMenu);
  return menu ? <OpenMenu menu={menu} /> : null;
}

/**
 * Empty reactions and empty groups get no block. A group's key is the name of its first item, so
 * groups shown together must begin with different names, and an emoji may occur only once among
 * the reactions.
 */
function OpenMenu({ menu: { anchor, reactions, groups } }: { menu: MessageMenu }) {
  const { t } = useI18n();
  const tokens = useMobileTokens();
  return (
    <PointMenu role="menu" label={t("Message actions")} anchor={anchor} onClose={closeMessageMenu}>
      {reactions.length > 0 ? (
        <MenuBlock style={styles.reactions}>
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
        </MenuBlock>
      ) : null}
      {groups
        .filter((items) => items.length > 0)
        .map((items) => (
          <Group key={items[0]?.name} items={items} />
        ))}
    </PointMenu>
  );
}

/**
 * Closes first, since an action may open another menu: closing afterwards would empty the store of
 * that one.
 */
function choose(onPress: () => void) {
  closeMessageMenu();
  onPress();
}

/**
 * The dividing line belongs to the top of each item but the first, so a group of one has none.
 */
function Group({ items }: { items: MessageMenuItem[] }) {
  const tokens = useMobileTokens();
  return (
    <MenuBlock>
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
    </MenuBlock>
  );
}

/**
 * Six reactions of 44 and the padding of 4 on both sides take 272, and a window of 320 less two
 * margins of 12 leaves 296. The negative outline offset draws the focus outline inside the item.
 */
const styles = StyleSheet.create({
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
