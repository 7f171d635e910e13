/*
 * Wires the hooks that act on a chat to the data in `content` and to one another. Scroll control
 * is made first because sync, paging and send all move the list through it. Sync then yields
 * `showLatest`, which paging and send take over, while send also gets `refresh` and
 * `isCurrentTarget`. Errors from sync and paging go to the feedback's `setError`, and the unsent
 * sends kept there also feed the key of the latest row.
 */
import { useNavigation } from "expo-router";
import type { NavigationProp, ParamListBase } from "expo-router/react-navigation";
import { useThreadHeader } from "../header/use-thread-header.ts";
import { useThreadSync } from "../history/use-thread-sync.ts";
import { useThreadPaging } from "../paging/use-thread-paging.ts";
import { useThreadRunError } from "../run-errors/use-thread-run-error.ts";
import {
  isOwnThreadMessage,
  latestArrivalMessage,
  latestThreadRowKey,
} from "../scroll/latest-row.ts";
import { useThreadListScroll } from "../scroll/use-thread-list-scroll.ts";
import { useThreadSend } from "../send/use-thread-send.ts";
import { useThreadVoice } from "../voice/use-thread-voice.ts";
import { cancelFocusPrompt } from "./focus-prompt.ts";
import type { ThreadContent } from "./use-thread-content.ts";
import { useThreadFocus } from "./use-thread-focus.ts";
import type { ThreadPlace } from "./use-thread-place.ts";

/**
 * Everything that the screen does. The order counts: the effects of each hook run after those of
 * the hooks above it.
 */
export function useThreadControls(place: ThreadPlace, content: ThreadContent) {
  const { botId, groupId, inGroup, readOnly, messageId, clearance } = place;
  const { activeBotId, activeGroupId, focused, foreground } = place;
  const { userId, sessionEpoch, read, history, roster, feedback, transcript } = content;
  const { threadKey, readVisibleTarget, markReadIfVisible, markCaughtUp } = read;
  const { refreshMentionBots, mentionBotsRef } = roster;
  const { visibleMessages } = transcript.reactionView;
  const { setError } = feedback;
  const navigation = useNavigation<NavigationProp<ParamListBase>>();

  // Messages filed under a peer marker are passed over, so the row that the scrolling watches is
  // one that arrived by itself.
  const latest = latestArrivalMessage(visibleMessages, transcript.peerTranscript.markerOf);
  const unsentKeys = feedback.unsentSends.map(({ clientNonce }) => clientNonce);
  // The key joins the latest arrival with the sends still waiting. If "m7" is the person's own and
  // "n1" is unsent, it is `{ messageId: "m7", unsentKeys: ["n1"], own: true }`.
  const scroll = useThreadListScroll({
    history,
    threadKey,
    anchor: clearance.anchor,
    latestRowKey: latestThreadRowKey(latest?.id, unsentKeys, isOwnThreadMessage(latest, userId)),
  });
  // Has to come before the header and send, which take `openPlatformCall` and `openBotChat` from
  // it.
  const voice = useThreadVoice(place, content);
  const header = useThreadHeader({
    botId,
    groupId,
    inGroup,
    readOnly,
    displayName: content.title,
    titleBot: content.titleBot,
    titleName: content.titleName,
    groupMembers: content.groupMembers,
    currentBotStatus: content.currentBotStatus,
    composingBots: history.composingBots,
    onCleared: history.clear,
    onCall: voice.openPlatformCall,
  });
  useThreadFocus({
    botId,
    readOnly,
    focused,
    notificationThreadId: content.notificationThreadId,
    refreshMentionBots,
    markReadIfVisible,
  });
  const sync = useThreadSync({
    history,
    scroll,
    botId,
    groupId,
    messageId,
    // Takes the message out of the route's params, so the place of the next render no longer names
    // one to jump to.
    forgetMessage: () => navigation.setParams({ messageId: undefined }),
    readOnly,
    foreground: foreground && place.isFollowed,
    sessionEpoch,
    activeBotId,
    activeGroupId,
    readVisibleTarget,
    setExpandedPeerMarkers: transcript.setExpandedPeerMarkers,
    setError,
    onRefreshed: feedback.refreshed,
    refreshMentionBots,
    markReadIfVisible,
  });
  const { isCurrentTarget, refresh, showLatest } = sync;
  const paging = useThreadPaging({
    history,
    scroll,
    botId,
    groupId,
    visibleMessages,
    anchor: clearance.anchor,
    setError,
    showLatest,
  });
  // A deleted thread counts as read-only here, whatever the route says. `isThreadEmpty` is true
  // only for a loaded snapshot with no messages: before loading, undefined === 0 is false, so an
  // unknown thread doesn't pass for an empty one.
  const send = useThreadSend({
    botId,
    groupId,
    readOnly: readOnly || history.isDeleted,
    threadKey,
    isThreadEmpty: history.snap?.messages.length === 0,
    history,
    scroll,
    feedback,
    attachments: content.attachments,
    mentionBotsRef,
    isCurrentTarget,
    refresh,
    showLatest,
    markCaughtUp,
    openBotChat: voice.openBotChat,
    cancelFocusPrompt,
  });
  // The run is undefined until a snapshot has loaded, and also when the snapshot has none.
  const runError = useThreadRunError(history.snap?.run, botId);
  return { scroll, header, sync, paging, send, voice, runError };
}

export type ThreadControls = ReturnType<typeof useThreadControls>;
