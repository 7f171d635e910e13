/*
 * Lets a person pick bots into an ordered list of ids that the parent owns. Picked bots appear as
 * chips beside the search text; the list below shows the matches that aren't picked yet. Picking,
 * removing a chip and Backspace in the empty field each hand a whole new array to `onChange`, and
 * the chips change once it comes back as `selected`. Only the search text is kept here.
 */
import { useRef, useState } from "react";
import {
  FlatList,
  Pressable,
  StyleSheet,
  Text,
  TextInput,
  type TextInputInstance,
  View,
} from "react-native";
import { GROUP_MEMBER_MAX } from "#contract/bots/groups.ts";
import { useI18n } from "#i18n/t.ts";
import { announce } from "#platform/input/announce.ts";
import { keyboardDismissMode } from "#platform/input/keyboard.tsx";
import { textField } from "#platform/input/text-field.ts";
import { pressShape } from "#platform/look/page-look.ts";
import { androidRipple, withAlpha } from "#ui/controls/press.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { type Colors, useMobileTokens, useThemedStyles } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { CandidateAvatar } from "../group/candidate-avatar.tsx";
import {
  botsMatching,
  botsWithIds,
  type CandidateBot,
  groupSizeHint,
} from "../group/candidate-bots.ts";

export interface BotChipPickerProps {
  bots: readonly CandidateBot[];
  /** In the order of picking. */
  selected: readonly string[];
  /**
   * Receives the complete new selection, not just the id that changed.
   */
  onChange: (selected: string[]) => void;
}

/** The picked bots as chips in a search field, and below it those that can still be picked. */
export function BotChipPicker({ bots, selected, onChange }: BotChipPickerProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createStyles);
  const { foreground, mutedForeground } = useMobileTokens();
  const field = useRef<TextInputInstance>(null);
  const [search, setSearch] = useState("");
  // Serves as both the placeholder and the accessible name of the field.
  const prompt = selected.length > 0 ? t("Add another") : t("Search bots");

  // For changes made by pressing a row or a chip. Backspace calls `onChange` directly, since the
  // focus is in the field already.
  function change(ids: string[]) {
    onChange(ids);
    // The pressed row or chip goes, and would take a keyboard's focus with it.
    if (textField.hasKeyboard()) field.current?.focus();
  }

  function pick(id: string) {
    // At the limit the selection and the search text stay as they are, and the hint is announced
    // instead.
    if (selected.length >= GROUP_MEMBER_MAX) {
      announce(groupSizeHint(t));
      return;
    }
    // Appended at the end to keep the order of picking: "c" after ["a", "b"] gives ["a", "b",
    // "c"].
    change([...selected, id]);
    // Brings back the full list of candidates for the next pick.
    setSearch("");
  }

  // The chips' avatars get a bot without its status, while the rows below pass it on.
  // `blurOnSubmit` is off so that the return key doesn't close the keyboard, and
  // `keyboardShouldPersistTaps` lets the first tap on a row pick the bot instead of only hiding
  // the keyboard.
  return (
    <>
      <View style={styles.box}>
        <Text style={styles.to}>{t("To:")}</Text>
        {botsWithIds(bots, selected).map((bot) => (
          <Pressable
            key={bot.id}
            role="button"
            aria-label={t("Remove {name}", { name: bot.name })}
            hitSlop={6}
            onPress={() => change(selected.filter((id) => id !== bot.id))}
            style={[styles.chip, pressShape]}
          >
            <CandidateAvatar bot={{ ...bot, status: undefined }} size={20} />
            <Text numberOfLines={1} style={styles.chipName}>
              {bot.name}
            </Text>
            <NativeSymbol android="close" size={14} color={mutedForeground} />
          </Pressable>
        ))}
        <TextInput
          ref={field}
          aria-label={prompt}
          placeholder={prompt}
          placeholderTextColor={mutedForeground}
          value={search}
          onChangeText={setSearch}
          onKeyPress={({ nativeEvent: { key } }) => {
            // The key event comes before the text changes. Deleting the last letter of "a"
            // therefore still sees "a" and keeps the chips; only the next Backspace removes one,
            // turning ["x", "y"] into ["x"]. With nothing picked, the slice is an empty array.
            if (key === "Backspace" && search === "") onChange(selected.slice(0, -1));
          }}
          autoFocus
          blurOnSubmit={false}
          returnKeyType="search"
          autoCapitalize="none"
          autoComplete="off"
          autoCorrect={false}
          spellCheck={false}
          style={styles.input}
        />
      </View>
      <FlatList
        data={botsMatching(bots, search).filter(({ id }) => !selected.includes(id))}
        keyExtractor={({ id }) => id}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode={keyboardDismissMode}
        contentContainerStyle={styles.candidates}
        renderItem={({ item: bot }) => (
          <Pressable
            role="button"
            aria-label={bot.name}
            onPress={() => pick(bot.id)}
            android_ripple={androidRipple(withAlpha(foreground, 0.12))}
            style={[styles.candidate, pressShape]}
          >
            <CandidateAvatar bot={bot} size={36} />
            <Text numberOfLines={1} style={styles.name}>
              {bot.name}
            </Text>
          </Pressable>
        )}
      />
    </>
  );
}

/**
 * The box wraps, so its height grows with the chips. The input starts at a width of 120 and grows
 * over the rest of its row; when less than that is left, it moves to a new row. A chip is at most
 * as wide as the box, and its name shrinks, so a long one is cut off and the close symbol stays
 * visible.
 */
const createStyles = (native: Colors) =>
  StyleSheet.create({
    box: {
      flexDirection: "row",
      flexWrap: "wrap",
      alignItems: "center",
      columnGap: 6,
      marginHorizontal: 16,
      paddingHorizontal: 14,
      paddingVertical: 4,
      borderRadius: 16,
      backgroundColor: native.fill,
    },
    to: { ...typeScale.body, color: native.secondaryLabel },
    chip: {
      maxWidth: "100%",
      minHeight: 32,
      flexDirection: "row",
      alignItems: "center",
      gap: 6,
      marginVertical: 6,
      paddingHorizontal: 8,
      borderRadius: 16,
      backgroundColor: native.fillPressed,
    },
    chipName: { ...typeScale.secondary, flexShrink: 1, color: native.label },
    input: {
      flexGrow: 1,
      width: 120,
      minHeight: 44,
      padding: 0,
      fontSize: 17,
      color: native.label,
    },
    candidates: { paddingHorizontal: 16, paddingVertical: 12 },
    candidate: {
      minHeight: 56,
      flexDirection: "row",
      alignItems: "center",
      gap: 12,
      paddingHorizontal: 12,
      borderRadius: 12,
    },
    name: { ...typeScale.body, flexShrink: 1, color: native.label },
  });
