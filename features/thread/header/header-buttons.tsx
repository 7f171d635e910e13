/*
 * Builds the parts of a thread header's options that hold its buttons. Each exported function
 * returns a plain object to be spread into the options, so where two set the same key, the later
 * one wins; the restore options therefore have to come after those for the right side. The buttons
 * are handed over as functions that draw them, and these keep the values they were built with.
 * When a value changes, the options must be built anew.
 */
import { Pressable, StyleSheet, View } from "react-native";
import type { Translate } from "#i18n/t.ts";
import { headerEdge, titleBetweenButtons } from "#platform/look/header-edge.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { NativeSymbol, type SymbolProps } from "#ui/controls/symbol.tsx";
import { trailingHeaderOptions } from "#ui/frame/header-buttons.tsx";
import { setInboxHidden, type SplitViewState } from "#ui/split/split-view.ts";

interface HeaderIconProps extends Required<Pick<SymbolProps, "ios" | "android" | "color">> {
  label: string;
  expanded?: boolean;
  onPress: () => void;
}

/**
 * The symbol is 21 in size, and `hitSlop` lets a press count up to 8 beyond the button's edges.
 */
const HeaderIcon = ({ label, expanded, onPress, ...symbol }: HeaderIconProps) => (
  <Pressable
    {...textPressLook}
    role="button"
    aria-label={label}
    {...ariaState("button", { expanded })}
    hitSlop={8}
    onPress={onPress}
  >
    <NativeSymbol {...symbol} size={21} />
  </Pressable>
);

export interface ThreadHeaderRightOptions {
  inGroup: boolean;
  readOnly: boolean;
  hasBot: boolean;
  t: Translate;
  color: string;
  onGroupSettings: () => void;
  onBotActions: () => void;
  /** Only where the server offers live calls. */
  onCall?: (() => void) | undefined;
}

export const threadHeaderRight = (options: ThreadHeaderRightOptions) => ({
  headerRight: () => <HeaderActions {...options} />,
});

/**
 * `inGroup` is asked first, and in a group `hasBot`, `readOnly` and `onCall` have no effect.
 * Elsewhere the call button needs all three to agree, while the button for the bot's actions is
 * there even in a chat that can only be read, unless other options replace this side.
 */
function HeaderActions({ inGroup, readOnly, hasBot, onCall, ...rest }: ThreadHeaderRightOptions) {
  const { t, color, onGroupSettings, onBotActions } = rest;
  return (
    <View style={styles.end}>
      {inGroup ? (
        <HeaderIcon
          label={t("Group settings")}
          ios="gearshape"
          android="settings-outline"
          color={color}
          onPress={onGroupSettings}
        />
      ) : (
        <>
          {onCall && hasBot && !readOnly ? (
            <HeaderIcon
              label="实时通话"
              ios="phone"
              android="call-outline"
              color={color}
              onPress={onCall}
            />
          ) : null}
          <HeaderIcon
            label={t("Bot actions")}
            ios="ellipsis"
            android="ellipsis-horizontal"
            color={color}
            onPress={onBotActions}
          />
        </>
      )}
    </View>
  );
}

/** In some languages the button is half as wide as a phone. */
export const restoreHeaderOptions = (t: Translate, onRestore: () => void, isRestoring = false) => ({
  ...titleBetweenButtons,
  ...trailingHeaderOptions(t("Restore"), onRestore, isRestoring),
});

type Split = Pick<SplitViewState, "split" | "inboxHidden" | "foldActive">;

export interface ThreadHeaderLeftOptions extends Split {
  t: Translate;
  color: string;
}

/** Beside the inbox there is no way back: the button there shows and hides the inbox. */
export function threadHeaderLeft({
  split,
  inboxHidden,
  foldActive,
  t,
  color,
}: ThreadHeaderLeftOptions) {
  // The inbox fills the other half of a folded display and can't be hidden there.
  if (!split) return { headerBackVisible: true };
  if (foldActive) return { headerBackVisible: false, headerLeft: () => null };
  // `split` is checked before `foldActive`, so a fold counts only while the inbox is beside the
  // chat.
  return {
    headerBackVisible: false,
    // Label and symbol tell what a press will do, not how things are: with the inbox hidden, the
    // button says "Show chats". The press sets the opposite of the `inboxHidden` captured here, so
    // with options that weren't rebuilt a second press would set the same value again.
    headerLeft: () => (
      <View style={styles.start}>
        <HeaderIcon
          label={inboxHidden ? t("Show chats") : t("Hide chats")}
          ios={inboxHidden ? "sidebar.left" : "arrow.up.left.and.arrow.down.right"}
          android={inboxHidden ? "contract-outline" : "expand-outline"}
          color={color}
          onPress={() => setInboxHidden(!inboxHidden)}
        />
      </View>
    ),
  };
}

/**
 * The gap of 20 is wider than the two `hitSlop` areas of 8 that meet in it, so neighboring buttons
 * don't compete for a press.
 */
const styles = StyleSheet.create({
  start: { marginStart: headerEdge },
  end: { flexDirection: "row", alignItems: "center", gap: 20, marginEnd: headerEdge },
});
