/*
 * Shows the messages that one bot exchanged with another, as bubbles in a read-only list. The
 * route gives the two ids and names to start with; loadPeerMessages fetches the first bot's
 * history and picks out the conversation with the other. The outcome of that load drives the
 * screen: bubbles when there are messages, and otherwise a spinner, a note, or a note with a
 * button to try again.
 */
import { Stack } from "expo-router";
import { ActivityIndicator, FlatList, StyleSheet, Text, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { rpc } from "#client/api/rpc.ts";
import { ChatMarkdown } from "#features/messages/markdown/chat-markdown.tsx";
import { useI18n } from "#i18n/t.ts";
import { displayName } from "#shared/text/display-names.ts";
import {
  loadPeerHistory,
  peerConversations,
  type PeerMessage,
} from "#shared/thread/peer-conversations.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { READABLE_COLUMN_WIDTH, useSideInsets } from "#ui/frame/side-insets.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { MessageBoundary } from "../message-row/message-boundary.tsx";

/**
 * Anything but a string, such as a missing parameter or a list, becomes an empty string, which the
 * checks below take as absent.
 */
const asText = (param: unknown) => (typeof param === "string" ? param : "");

async function loadPeerMessages(botId: string, peerBotId: string, signal: AbortSignal) {
  const history = await loadPeerHistory({
    signal,
    // Pages are asked for by botId alone, and the peer is picked out afterwards. The signal goes
    // on to the request, so that an abort reaches a page that is under way.
    loadPage: (before, pageSignal) =>
      rpc("threads/messages", { botId, before, includePeerRuns: true }, { signal: pageSignal }),
  });
  // No conversation with this peer gives an empty list rather than undefined. That tells a
  // finished load from a pending one, so the screen says that there are no messages yet instead of
  // showing the spinner.
  return peerConversations(history).find((each) => each.peerBotId === peerBotId)?.messages ?? [];
}

/** All that a bot and one other bot wrote to each other. It can only be read. */
export function PeerChat() {
  const { t } = useI18n();
  const params = useRouteParams();
  const sides = useSideInsets();
  const { bottom } = useSafeAreaInsets();
  const botId = asText(params["botId"]);
  const peerBotId = asText(params["peerBotId"]);
  // The key names both ids, so another pair has another key. The load is disabled while either id
  // is empty, the same case in which NotFoundScreen is shown.
  const load = useLoad((signal) => loadPeerMessages(botId, peerBotId, signal), {
    key: `${botId} ${peerBotId}`,
    enabled: botId !== "" && peerBotId !== "",
    when: "once",
  });
  // The name on the last message in the list wins over the one from the route, which stands in
  // until messages are there.
  const latestPeerName = load.data?.at(-1)?.peerBotName ?? asText(params["peerBotName"]);
  const speakers = {
    sent: displayName(asText(params["botName"]), t("Bot")),
    received: displayName(latestPeerName, t("Bot")),
  };

  if (!botId || !peerBotId) return <NotFoundScreen />;
  return (
    <View style={[styles.fill, sides]}>
      <Stack.Screen options={{ title: `${speakers.sent}, ${speakers.received}` }} />
      <FlatList
        data={load.data}
        keyExtractor={({ messageId }, index) => `${messageId}:${index}`}
        renderItem={({ item }) => (
          <MessageBoundary record={item}>
            <PeerBubble message={item} speaker={speakers[item.direction]} />
          </MessageBoundary>
        )}
        initialNumToRender={16}
        // Lets a keyboard scroll the page, which holds nothing else that takes the focus.
        tabIndex={0}
        contentContainerStyle={[styles.column, { paddingBottom: bottom + 20 }]}
        ListEmptyComponent={
          <NoBubbles
            state={load.data ? "ready" : load.error === undefined ? "loading" : "failed"}
            onRetry={load.retry}
          />
        }
      />
    </View>
  );
}

interface NoBubblesProps {
  /**
   * Worked out from the data first: once there is a list, even an empty one, the state is ready
   * whatever the error says.
   */
  state: "loading" | "failed" | "ready";
  onRetry: () => void;
}

function NoBubbles({ state, onRetry }: NoBubblesProps) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  return (
    <View style={styles.middle}>
      {state === "loading" ? (
        <ActivityIndicator aria-label={t("Loading…")} color={mutedForeground} />
      ) : (
        <Text role="status" style={[styles.note, { color: mutedForeground }]}>
          {state === "failed" ? t("Could not load this chat.") : t("No messages yet")}
        </Text>
      )}
      {state === "failed" ? (
        <NativeActionButton
          label={t("Try again")}
          variant="text"
          onPress={onRetry}
          style={styles.retry}
        />
      ) : null}
    </View>
  );
}

function PeerBubble({ message, speaker }: { message: PeerMessage; speaker: string }) {
  const tokens = useMobileTokens();
  const colorScheme = useResolvedAppearance();
  // What the bot of botId wrote stands at the right on the accent colour, what its peer wrote at
  // the left on the muted one.
  const side =
    message.direction === "sent"
      ? ({ alignSelf: "flex-end", backgroundColor: tokens.accent } as const)
      : ({ alignSelf: "flex-start", backgroundColor: tokens.muted } as const);
  return (
    <View style={[styles.bubble, side]}>
      <Text numberOfLines={1} style={[typeScale.footnote, { color: tokens.mutedForeground }]}>
        {speaker}
      </Text>
      <ChatMarkdown palette={tokens} colorScheme={colorScheme}>
        {message.text}
      </ChatMarkdown>
    </View>
  );
}

/**
 * flexGrow on column lets a short list fill the screen, which gives the empty state in middle a
 * height to centre itself in.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: {
    flexGrow: 1,
    width: "100%",
    maxWidth: READABLE_COLUMN_WIDTH,
    alignSelf: "center",
    paddingHorizontal: 20,
  },
  middle: { flex: 1, justifyContent: "center", gap: 12 },
  retry: { alignSelf: "center" },
  note: { ...typeScale.body, textAlign: "center" },
  bubble: {
    maxWidth: "85%",
    gap: 4,
    marginTop: 10,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: 20,
  },
});
