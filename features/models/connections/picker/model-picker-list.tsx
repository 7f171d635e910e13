import { useDeferredValue, useEffect, useRef, useState } from "react";
import { FlatList, KeyboardAvoidingView, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useI18n } from "#i18n/t.ts";
import { announce } from "#platform/input/announce.ts";
import { keyboardDismissMode } from "#platform/input/keyboard.tsx";
import type { ModelChoice } from "#shared/models/choices.ts";
import { useHeaderHeightIfAny } from "#ui/controls/use-header-inset.ts";
import { SearchField } from "#ui/forms/search-field.tsx";
import { READABLE_COLUMN_WIDTH, useSideInsets } from "#ui/frame/side-insets.ts";
import { SettingsEmpty, SettingsLoading } from "#ui/settings/settings-status.tsx";
import { type PickerLine, pickerLines } from "./picker-lines.ts";
import { PickerRow } from "./picker-row.tsx";
import { useLinePlaces } from "./use-line-places.ts";

interface ModelPickerListProps {
  /** Null while they load. */
  choices: readonly ModelChoice[] | null;
  connectChoices?: readonly ModelChoice[] | undefined;
  selectedKey: string;
  onSelect: (choice: ModelChoice) => void;
  /** Why there are no choices. */
  error?: string | null;
}

/** The models under the headings of their providers, with a search above them. */
export function ModelPickerList(props: ModelPickerListProps) {
  const { choices, connectChoices = [], error, ...list } = props;
  const { t } = useI18n();
  const sides = useSideInsets();
  const headerHeight = useHeaderHeightIfAny();
  const [search, setSearch] = useState("");
  // The field shows a letter before the rows are rendered for it.
  const shownSearch = useDeferredValue(search);
  const lines = choices ? pickerLines(choices, connectChoices, shownSearch) : [];

  const findsNothing = choices !== null && lines.length === 0;
  useEffect(() => {
    if (findsNothing) announce(t("No matching models"));
  }, [findsNothing, t]);

  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={headerHeight}
      style={[styles.fill, sides]}
    >
      <View style={[styles.column, styles.search]}>
        <SearchField label={t("Search")} query={search} onChange={setSearch} />
      </View>
      {lines.length > 0 ? null : error ? (
        <SettingsEmpty text={error} />
      ) : findsNothing ? (
        <SettingsEmpty icon="search-outline" text={t("No matching models")} />
      ) : (
        <SettingsLoading />
      )}
      <Lines {...list} lines={lines} search={shownSearch} />
    </KeyboardAvoidingView>
  );
}

interface LinesProps extends Pick<ModelPickerListProps, "selectedKey" | "onSelect"> {
  lines: PickerLine[];
  search: string;
}

function Lines({ lines, search, selectedKey, onSelect }: LinesProps) {
  const { bottom } = useSafeAreaInsets();
  const { places, onHeight } = useLinePlaces(lines);
  const list = useRef<FlatList<PickerLine>>(null);
  const [height, setHeight] = useState(0);
  const [hasContent, setHasContent] = useState(false);

  // Before the person has done anything, a selected row out of sight comes to the middle: by the
  // usual heights of the rows above, and again once it is drawn, since those near it may be higher.
  const isUntouched = useRef(true);
  const [isSelectedDrawn, setSelectedDrawn] = useState(false);
  const selected = places[lines.findIndex(({ choice }) => choice.key === selectedKey)];
  useEffect(() => {
    if (!isUntouched.current || height === 0 || !hasContent) return;
    isUntouched.current = search === "" && selected !== undefined && !isSelectedDrawn;
    if (search !== "" || !selected || selected.offset + selected.length <= height) return;
    const offset = selected.offset - (height - selected.length) / 2;
    list.current?.scrollToOffset({ offset, animated: false });
  }, [height, hasContent, search, selected, isSelectedDrawn]);

  function measure(line: PickerLine, lineHeight: number) {
    onHeight(line, lineHeight);
    if (line.choice.key === selectedKey) setSelectedDrawn(true);
  }

  useEffect(() => {
    if (search !== "") list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [search]);

  return (
    <FlatList
      ref={list}
      data={lines}
      renderItem={({ item }) => (
        <PickerRow
          line={item}
          isSelected={item.choice.key === selectedKey}
          onSelect={onSelect}
          onHeight={measure}
        />
      )}
      getItemLayout={(_, index) => places[index] ?? { index, offset: 0, length: 0 }}
      initialNumToRender={14}
      maxToRenderPerBatch={8}
      windowSize={3}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      onContentSizeChange={() => setHasContent(true)}
      onScrollBeginDrag={() => (isUntouched.current = false)}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode={keyboardDismissMode}
      contentContainerStyle={[styles.column, { paddingBottom: bottom }]}
    />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: {
    width: "100%",
    maxWidth: READABLE_COLUMN_WIDTH,
    alignSelf: "center",
    paddingHorizontal: 16,
  },
  search: { paddingTop: 12, paddingBottom: 16 },
});
