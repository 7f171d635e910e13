/*
 * Draws the rows it is given and reports which one is pressed; which row is highlighted is decided
 * by the caller. The text field keeps the focus throughout, so rows carry ids by which they can be
 * pointed at from outside, and a row that becomes highlighted passes its view to
 * `textField.showRow`. Icon and words of a row depend on its kind.
 */
import { type ComponentRef, useEffect, useRef } from "react";
import { Pressable, ScrollView, StyleSheet, Text, View } from "react-native";
import { type Translate, useI18n } from "#i18n/t.ts";
import { textField } from "#platform/input/text-field.ts";
import type { ConnectorMention } from "#shared/composer/mentions.ts";
import { truncateSlashDescription } from "#shared/composer/prompt.ts";
import { showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import { androidRipple, withAlpha } from "#ui/controls/press.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useAnnouncement } from "#ui/hooks/use-announcement.ts";
import { type Colors, useMobileTokens, useThemedStyles } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { MentionOptionIcon } from "./mention-option-icon.tsx";
import type { Suggestion } from "./suggestions.ts";

interface SuggestionListProps {
  id: string;
  rows: readonly Suggestion[];
  /**
   * Matched by key and not by identity, so a row that was built anew for the same thing stays
   * highlighted. When undefined, no row is.
   */
  highlighted: Suggestion | undefined;
  onChoose: (row: Suggestion) => void;
}

/**
 * The id of the list comes first, to keep rows of two lists apart: list "a" and the key "skill:7"
 * give "a-skill:7". Code that points at a row from elsewhere has to build its id with this
 * function too.
 */
export const suggestionRowId = (listId: string, row: Suggestion) => `${listId}-${row.key}`;

/** Grows upwards from the composer, as far as its rows need and the screen has room. */
export function SuggestionList({ id, rows, highlighted, onChoose }: SuggestionListProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createStyles);
  // The focus doesn't move when the list appears or changes, so the number of rows is announced
  // instead.
  useAnnouncement(t("Suggestions: {count}", { count: rows.length }));
  return (
    <ScrollView
      id={id}
      aria-label={t("Suggestions")}
      // A tap on a row must reach it, not merely close the keyboard.
      keyboardShouldPersistTaps="always"
      style={styles.list}
      {...textField.list}
    >
      {rows.map((row) => (
        <SuggestionRow
          key={row.key}
          id={suggestionRowId(id, row)}
          row={row}
          isHighlighted={row.key === highlighted?.key}
          onPress={() => onChoose(row)}
        />
      ))}
    </ScrollView>
  );
}

interface SuggestionRowProps {
  id: string;
  row: Suggestion;
  isHighlighted: boolean;
  onPress: () => void;
}

function SuggestionRow({ id, row, isHighlighted, onPress }: SuggestionRowProps) {
  const styles = useThemedStyles(createStyles);
  const { foreground } = useMobileTokens();
  const view = useRef<ComponentRef<typeof View>>(null);
  const { t } = useI18n();
  const { title, detail, label } = wordsOf(row, t);

  // Depends on the highlight alone, so that other renders don't move the list while somebody
  // scrolls it. The ref is filled by then, as effects run after the commit.
  useEffect(() => {
    if (isHighlighted) textField.showRow(view.current);
  }, [isHighlighted]);

  return (
    <Pressable
      ref={view}
      id={id}
      accessibilityLabel={label}
      android_ripple={androidRipple(withAlpha(foreground, 0.12))}
      onPress={onPress}
      style={[styles.row, isHighlighted && styles.highlighted]}
      {...textField.listRow(isHighlighted)}
      {...textField.keepsFocus}
    >
      <SuggestionIcon row={row} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.title}>
          {showHiddenCharacters(title)}
        </Text>
        {detail ? (
          <Text numberOfLines={1} style={styles.detail}>
            {detail}
          </Text>
        ) : null}
      </View>
    </Pressable>
  );
}

function SuggestionIcon({ row }: { row: Suggestion }) {
  const { mutedForeground: color } = useMobileTokens();
  switch (row.kind) {
    case "mention":
      return <MentionOptionIcon option={row.option} />;
    case "skill":
      return <NativeSymbol ios="cube" android="cube-outline" size={16} color={color} />;
    case "action":
      return <NativeSymbol ios="gearshape" android="settings-outline" size={16} color={color} />;
  }
}

/**
 * The title is what is seen and the label what a screen reader says. Without a detail the row has
 * a single line.
 */
interface RowWords {
  title: string;
  detail?: string | undefined;
  label: string;
}

function wordsOf(row: Suggestion, t: Translate): RowWords {
  if (row.kind === "action") return { title: row.label, label: row.label };
  if (row.kind === "skill") {
    const { name, description } = row.skill;
    const detail = truncateSlashDescription(description);
    return { title: name, detail, label: t("Skill {name}", { name }) };
  }
  const { option } = row;
  const title = `@${option.name}`;
  // A connector uses the second line for its sign-in state, the other kinds for their subtitle.
  return {
    title,
    detail: option.kind === "connector" ? needs(option, t) : option.subtitle,
    label: title,
  };
}

/**
 * Any other status yields undefined, which leaves out the second line.
 */
const needs = ({ authStatus }: ConnectorMention, t: Translate) =>
  authStatus === "needs_auth" ? t("Needs auth") : undefined;

/**
 * The first rule stops a text from stretching over the whole column, the second keeps a long one
 * inside it, where it is cut to one line.
 */
const besideIcon = { alignSelf: "flex-start", maxWidth: "100%" } as const;

/**
 * The greatest height of 264 equals six rows of the least height, 44; further rows are scrolled
 * to. The list may shrink below that where the screen is low, but never grows beyond its rows.
 */
const createStyles = (native: Colors) =>
  StyleSheet.create({
    list: {
      flexGrow: 0,
      flexShrink: 1,
      maxHeight: 264,
      marginBottom: 8,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: native.separator,
      borderRadius: 16,
      backgroundColor: native.groupedCell,
    },
    row: {
      minHeight: 44,
      flexDirection: "row",
      alignItems: "center",
      gap: 10,
      paddingHorizontal: 14,
      paddingVertical: 6,
    },
    highlighted: { backgroundColor: native.fillPressed },
    words: { flex: 1 },
    // As wide as its words, so that a name of another writing direction stays beside its icon.
    title: { ...typeScale.secondary, color: native.label, ...besideIcon },
    detail: { ...typeScale.footnote, color: native.secondaryLabel, ...besideIcon },
  });
