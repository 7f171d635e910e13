import { fireEvent, render, screen } from "@testing-library/react";
import { Text } from "react-native";
import { expect, test, vi } from "vitest";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { ThreadScrollBehavior } from "../scroll/thread-scroll-behavior.ts";
import type { ThreadListScroll } from "../scroll/types.ts";
import { ThreadMessageList } from "./message-list.tsx";

const message = (seq: number): LoadedMessage => ({ id: `m${seq}`, seq, role: "bot", blocks: [] });
const messages = [1, 2, 8, 9].map(message);

const texts = () => screen.getByRole("log").textContent;

function open(changes: Partial<ThreadListScroll>) {
  const scroll: ThreadListScroll = {
    list: { current: null },
    pinnedList: { current: null },
    behavior: { current: new ThreadScrollBehavior() },
    state: { detached: false, unread: false },
    setState() {},
    pinnedWindow: null,
    pinnedNewerCursor: null,
    highlightedMessageId: null,
    performScroll() {},
    follow() {},
    pinnedNearEnd: () => false,
    scrollPinnedTo() {},
    layoutJumpRow() {},
    helperToggle() {},
    liveListHandlers: {},
    ...changes,
  };
  const showLatest = vi.fn<() => void>();
  render(
    <ThreadMessageList
      scroll={scroll}
      pinnedListHandlers={{}}
      threadKey="bot"
      headerClearance={{ padding: 0, minHeight: 0 }}
      bottomInset={0}
      visibleMessages={messages}
      liveItems={messages.toReversed().map((each) => ({ kind: "message", message: each }))}
      renderItem={({ item }) => <Text>{item.kind === "message" ? item.message.id : ""}</Text>}
      renderMessageRow={({ id }) => <Text key={id}>{id}</Text>}
      loadEarlierControl={<Text>earlier</Text>}
      failedSendBubbles={<Text>unsent</Text>}
      errorNotice={<Text>notice</Text>}
      workingFooter={<Text>working</Text>}
      loadingNewer={false}
      showLatest={showLatest}
    />,
  );
  return showLatest;
}

test("the newest messages stand in reading order, with what is under way below them", () => {
  open({});
  expect(texts()).toBe("earlierm1m2m8m9noticeunsentworking");
  expect(screen.queryByRole("button")).toBeNull();
});

test("a window with a gap ends above it and leads back to the newest messages", () => {
  const pinnedWindow = { messageId: "m1", threadId: "thread", jump: 1, newerCursor: 2 };
  const showLatest = open({ pinnedWindow, pinnedNewerCursor: 2 });
  expect(texts()).toBe("earlierm1m2notice");
  fireEvent.click(screen.getByRole("button", { name: "Jump to latest" }));
  expect(showLatest).toHaveBeenCalled();
});

test("a reader further up hears of new messages, and is led there", () => {
  const showLatest = open({ state: { detached: true, unread: true } });
  fireEvent.click(screen.getByRole("button", { name: "Jump to latest, new messages" }));
  expect(showLatest).toHaveBeenCalled();
});
