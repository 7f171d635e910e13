import { renderHook } from "@testing-library/react";
import { useLayoutEffect, useMemo, useRef, useState } from "react";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { useThreadPaging } from "../paging/use-thread-paging.ts";
import { latestArrivalMessage, latestThreadRowKey } from "../scroll/latest-row.ts";
import { useThreadListScroll } from "../scroll/use-thread-list-scroll.ts";
import { useThreadRead } from "./use-thread-read.ts";
import { useThreadSnapshot } from "./use-thread-snapshot.ts";
import { useThreadSync } from "./use-thread-sync.ts";
import { useThreadTranscript } from "./use-thread-transcript.ts";

export interface Route extends ThreadTarget {
  messageId?: string;
  readOnly?: boolean;
  foreground?: boolean;
  focused?: boolean;
}

/** The hooks of a thread, joined as its screen joins them. */
function useThreadState(route: Route) {
  const { botId, groupId, messageId, readOnly = false, foreground = true, focused = true } = route;
  const activeBotId = useRef(botId);
  const activeGroupId = useRef(groupId);
  useLayoutEffect(() => {
    activeBotId.current = botId;
    activeGroupId.current = groupId;
  });
  const [error, setError] = useState("");
  const [forgotten, setForgotten] = useState<string>();
  const openedAt = messageId === forgotten ? undefined : messageId;
  const read = useThreadRead({ botId, groupId, focused, readOnly });
  const history = useThreadSnapshot();
  const transcript = useThreadTranscript(history.snap?.messages, Boolean(groupId));
  const { visibleMessages } = transcript.reactionView;
  const latest = latestArrivalMessage(visibleMessages, transcript.peerTranscript.markerOf);
  const { threadKey } = read;
  const latestRowKey = latestThreadRowKey(latest?.id);
  const scroll = useThreadListScroll({
    history,
    threadKey,
    anchor: 24,
    latestRowKey,
  });
  const sync = useThreadSync({
    history,
    scroll,
    botId,
    groupId,
    messageId: openedAt,
    forgetMessage: () => setForgotten(messageId),
    readOnly,
    foreground,
    sessionEpoch: 1,
    activeBotId,
    activeGroupId,
    readVisibleTarget: read.readVisibleTarget,
    setExpandedPeerMarkers: transcript.setExpandedPeerMarkers,
    setError,
    onRefreshed: () => setError(""),
    refreshMentionBots: () => {},
    markReadIfVisible: read.markReadIfVisible,
  });
  const { showLatest } = sync;
  const paging = useThreadPaging({
    history,
    scroll,
    botId,
    groupId,
    visibleMessages,
    anchor: 24,
    setError,
    showLatest,
  });
  return useMemo(
    () => ({ history, transcript, scroll, sync, paging, read, error, visibleMessages }),
    [history, transcript, scroll, sync, paging, read, error, visibleMessages],
  );
}

export function openThread(route: Route) {
  const { result, rerender, unmount } = renderHook(useThreadState, { initialProps: route });
  // Events draw the thread by themselves, whenever they come.
  Reflect.set(globalThis, "IS_REACT_ACT_ENVIRONMENT", false);
  return {
    get now() {
      return result.current;
    },
    rerender,
    unmount,
  };
}

export const textsOf = (messages: readonly LoadedMessage[] = []) =>
  messages.map(({ blocks }) =>
    blocks.map((block) => ("text" in block ? block.text : block.kind)).join(" "),
  );
