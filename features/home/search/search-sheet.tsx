/*
 * Draws the search screen, with the bar on top and the results below. SearchSheet holds the typed
 * text and hands a deferred copy to SearchResults, which gets the server's hits through useSearch,
 * joins them with the inbox and renders the rows. One opener is shared by the rows, the close
 * button and the focus timer: it is allowed when the screen gains focus, and blocked when the
 * screen loses it or is closed.
 */
import { useFocusEffect } from "expo-router";
import { useCallback, useContext, useDeferredValue, useEffect, useRef, useState } from "react";
import {
  FlatList,
  KeyboardAvoidingView,
  StyleSheet,
  Text,
  type TextInputInstance,
  View,
} from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useSearchInbox } from "#client/stores/search-inbox.ts";
import { useI18n } from "#i18n/t.ts";
import { keyboardDismissMode } from "#platform/input/keyboard.tsx";
import { useCallRoom } from "#ui/frame/call-room.ts";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import { InboxBesideContext, READABLE_COLUMN_WIDTH, useSideInsets } from "#ui/frame/side-insets.ts";
import { useAnnouncement } from "#ui/hooks/use-announcement.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { ChatBoundary } from "../rows/chat-boundary.tsx";
import { createRowOpener } from "./row-opener.ts";
import { SearchBar } from "./search-bar.tsx";
import { SearchResult } from "./search-result.tsx";
import { type SearchRow, searchSheetRows } from "./search-rows.ts";
import { useSearch } from "./use-search.ts";

/** A phone can drop a focus that was asked for while the screen was still sliding in. */
const REFOCUS_AFTER_MS = 350;
/**
 * The 44 of the close button and the bar's padding of 8 above and below. It has to follow changes
 * in search-bar.tsx.
 */
const BAR_HEIGHT = 60;

export function SearchSheet() {
  const safeTop = useSafeAreaInsets().top;
  // Level with the header of the inbox at its side, which leaves room for a status bar.
  const top = useContext(InboxBesideContext) ? Math.max(safeTop, 20) : safeTop;
  const sides = useSideInsets();
  // Takes the lower edge of the bar, 20 + 60 = 80 for a top of 20. The result is the height of the
  // spacer between the bar and the results.
  const callRoom = useCallRoom(top + BAR_HEIGHT);
  const field = useRef<TextInputInstance>(null);
  // An empty string is a real query, for which SearchResults is rendered. Null occurs only in the
  // deferred copy and keeps the results out of the first render.
  const [query, setQuery] = useState("");
  // The field comes first, when the sheet opens and with each letter: the rows follow.
  const listedQuery = useDeferredValue<string | null>(query, null);
  const opener = useRowOpener();

  useEffect(() => {
    const timer = setTimeout(() => {
      // Asked when the timer fires, not when it is set: the sheet may have been closed in the
      // meantime, and the keyboard shouldn't come up again.
      if (opener.isReady()) field.current?.focus();
    }, REFOCUS_AFTER_MS);
    return () => clearTimeout(timer);
  }, [opener]);

  function close() {
    // Goes before leaving, so that a row still being opened can't navigate once the sheet is
    // closed.
    opener.block();
    leaveScreen();
  }

  return (
    <KeyboardAvoidingView behavior="padding" style={styles.fill}>
      <View style={[styles.fill, sides, { paddingTop: top }]}>
        <View style={styles.column}>
          <SearchBar fieldRef={field} query={query} onChange={setQuery} onClose={close} />
        </View>
        <View style={{ height: callRoom }} />
        {listedQuery === null ? null : <SearchResults query={listedQuery} onOpen={opener.open} />}
      </View>
    </KeyboardAvoidingView>
  );
}

function useRowOpener() {
  // The function is passed without calling it, so React creates one opener and keeps it for the
  // life of the sheet. The effects depend on that identity.
  const [opener] = useState(createRowOpener);
  useFocusEffect(
    useCallback(() => {
      // Runs at each focus, so coming back to the sheet allows opening again. `block` is handed
      // over as the cleanup without its object, so it must work without `this`.
      opener.allow();
      return opener.block;
    }, [opener]),
  );
  return opener;
}

interface SearchResultsProps {
  query: string;
  onOpen: (row: SearchRow) => Promise<void>;
}

function SearchResults({ query, onOpen }: SearchResultsProps) {
  const { t } = useI18n();
  const { bottom } = useSafeAreaInsets();
  const { mutedForeground } = useMobileTokens();
  const { hits, loading } = useSearch(query);
  const rows = searchSheetRows(useSearchInbox(), query, hits, t);
  // Chats from the inbox are listed before the server has answered, so the count is announced only
  // after loading, when it is final. An empty list has its own status text.
  const isFound = query.trim() !== "" && !loading && rows.length > 0;
  useAnnouncement(isFound ? t("Results: {count}", { count: rows.length }) : undefined);
  return (
    <FlatList
      data={rows}
      keyExtractor={({ key }) => key}
      renderItem={({ item }) => (
        <ChatBoundary record={item}>
          <SearchResult row={item} onPress={() => void onOpen(item)} />
        </ChatBoundary>
      )}
      initialNumToRender={12}
      windowSize={5}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode={keyboardDismissMode}
      contentContainerStyle={[styles.column, { paddingBottom: bottom + 16 }]}
      ListEmptyComponent={
        <Text role="status" style={[styles.empty, { color: mutedForeground }]}>
          {loading ? t("Searching…") : t("No results")}
        </Text>
      }
    />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { width: "100%", maxWidth: READABLE_COLUMN_WIDTH, alignSelf: "center" },
  empty: { ...typeScale.body, padding: 32, textAlign: "center" },
});
