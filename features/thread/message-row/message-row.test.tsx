/*
 * Renders whole rows in a simulated page and checks what a user gets from them: focus, menu,
 * keyboard, mouse and double tap. The menu isn't read from the page but from the store that a row
 * opens it in. Each test starts from a plain chat with one bot and changes only the props it is
 * about. Events are sent by hand in the order a browser sends them, since the row tells touch,
 * mouse and keys apart by that.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, describe, expect, test, vi } from "vitest";
import type { MessageReaction } from "#contract/reactions.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { closeMessageMenu, getMessageMenu } from "#ui/overlays/message-menu.ts";
import { chatWithAda, fromAda, fromUser, noActions } from "../rows/rows.fixture.ts";
import type { MessageRowModel } from "../types.ts";
import { MessageRow } from "./message-row.tsx";

// It starts the app's development tools, which need a bundler.
vi.mock("expo-image", () => ({ Image: "img" }));
// Vitest lifts these mocks above the imports, so the row already gets them when it is loaded.
vi.mock("expo-router", () => import("#tests/router.ts"));

// The open menu lives outside the rendered rows and would outlast a test; the one about links
// expects to find none.
afterEach(closeMessageMenu);

/**
 * A row with nothing special about it. The changes are spread last, so they win over these
 * defaults.
 */
function rowOf(message: LoadedMessage, change: Partial<MessageRowModel> = {}): MessageRowModel {
  return {
    message,
    actions: noActions,
    botId: "ada",
    bubbleBotId: "ada",
    botName: "Ada",
    showBotSenderName: false,
    bots: chatWithAda.mentionBots,
    readOnly: false,
    onCall: false,
    inGroup: false,
    canAnswer: false,
    canDismiss: false,
    highlighted: false,
    separator: false,
    unreadDivider: false,
    markedUnread: false,
    waitingForUser: false,
    isTabStop: true,
    enableJump: false,
    index: 0,
    ...change,
  };
}

/**
 * Messages are found by their accessible name, which holds the sender, the note about reply and
 * reactions, and the text.
 */
const article = (name: string | RegExp) => screen.getByRole("article", { name });

test("a message that was jumped to takes the focus, once, with its reactions and its source", () => {
  const message = fromUser("Hi", { replyToMessageId: "m" });
  const row = { enableJump: true, replyAuthor: "Ada", replyFallbackText: "Hello" };
  // The constant keeps the emoji's literal type, which the map of reactions needs.
  const messageReactions = new Map([["👍", 2] as const]);
  const rowWith = (highlighted: boolean) => (
    <MessageRow {...rowOf(message, { ...row, messageReactions, highlighted })} />
  );
  const { rerender } = render(rowWith(false));
  const found = article(/^You ?Replying to Ada: Hello. Reactions: 👍 2 ?Hi$/);
  rerender(rowWith(true));
  expect(document.activeElement).toBe(found);
  // The focus has to leave first, or the last check couldn't tell a message focused again from one
  // that never lost it.
  act(() => found.blur());
  rerender(rowWith(false));
  rerender(rowWith(true));
  expect(document.activeElement).toBe(document.body);
});

describe("the message menu", () => {
  // The last column lists the names of the items, with a bar between the two groups. A line that
  // begins with the bar has neither reactions nor chat actions.
  test.each<[string, LoadedMessage, Partial<MessageRowModel>, string]>([
    ["a bot's message", fromAda("m"), {}, "reactions reply unread quote | copy select speak"],
    ["one's own", fromUser("m"), {}, "reactions reply unread quote | copy select"],
    [
      "marked unread",
      fromAda("m"),
      { markedUnread: true },
      "reactions reply quote | copy select speak",
    ],
    ["a growing reply", fromAda("progress:m"), {}, " | copy select speak"],
    [
      "while a call is on",
      fromAda("m"),
      { onCall: true },
      "reactions reply unread quote | copy select",
    ],
    ["in a thread to be read", fromAda("m"), { readOnly: true }, " | copy select speak"],
    [
      "a file alone",
      {
        ...fromAda("m"),
        blocks: [{ kind: "file", artifactId: "a", name: "a.pdf", mimeType: "text/plain", size: 9 }],
      },
      {},
      "reactions reply unread | copy",
    ],
  ])("offers for %s", (_name, message, change, expected) => {
    render(<MessageRow {...rowOf(message, change)} />);
    fireEvent.contextMenu(article(/.+/));
    // With no menu open both lists are empty and the names come out as an empty string, which
    // matches no case.
    const { reactions = [], groups = [] } = getMessageMenu() ?? {};
    const names = groups.map((items) => items.map(({ name }) => name).join(" ")).join(" | ");
    expect(reactions.length > 0 ? `reactions ${names}` : names).toBe(expected);
  });

  test("opens from the keyboard, which goes from message to message", () => {
    render(
      <div role="log">
        <MessageRow {...rowOf(fromUser("Hi"), { isTabStop: false })} />
        <MessageRow {...rowOf(fromAda("Hello"))} />
      </div>,
    );
    const [hi, hello] = [article(/You.*Hi/), article(/Ada.*Hello/)];
    // Only one message is a tab stop. The other has -1, which keeps it out of the tab order but
    // lets the arrow key focus it.
    expect([hi.tabIndex, hello.tabIndex]).toEqual([-1, 0]);
    act(() => hello.focus());
    fireEvent.keyDown(hello, { key: "ArrowUp" });
    expect(document.activeElement).toBe(hi);
    fireEvent.keyDown(hi, { key: "Enter" });
    fireEvent.keyUp(hi, { key: "Enter" });
    // The second group holds the text actions, and one's own message has no speaking among them.
    expect(getMessageMenu()?.groups[1]?.map(({ name }) => name)).toEqual(["copy", "select"]);
  });

  test("has a button for the mouse, which nobody else meets", () => {
    render(<MessageRow {...rowOf(fromAda("m"))} />);
    fireEvent.pointerEnter(article(/m/), { pointerType: "mouse" });
    // A query by role passes over what is hidden from screen readers, so the button can be on the
    // page and still not be found here.
    expect(screen.queryByRole("button")).toBeNull();
    // Roles can't reach it, so its attributes do. Were it missing, nothing would be clicked and
    // the check for an open menu would fail.
    const more = article(/m/).querySelector("[aria-hidden=true][tabindex]");
    if (more) fireEvent.click(more);
    expect(getMessageMenu()).toBeTruthy();
  });

  test("leaves a link to the browser", () => {
    const text = "[here](https://example.com)";
    render(<MessageRow {...rowOf(fromAda("m", { blocks: [{ kind: "text", text }] }))} />);
    // The event rises from the link to the message around it, which has to let it pass without
    // opening its own menu.
    fireEvent.contextMenu(screen.getByText("here"));
    expect(getMessageMenu()).toBeUndefined();
  });
});

/**
 * A touch in a browser ends in a click. The detector starts at the touch and is asked for its
 * verdict at the press, so both are needed.
 */
function tap(message: HTMLElement) {
  const touch = { identifier: 1, target: message, pageX: 0, pageY: 0 };
  fireEvent.touchStart(message, { touches: [touch], changedTouches: [touch] });
  fireEvent.touchEnd(message, { touches: [], changedTouches: [touch] });
  fireEvent.click(message);
}

describe("a double tap", () => {
  test("likes at once, and takes it back when the server refuses", async () => {
    // The answer is held back to look at the row while the server hasn't replied yet.
    const answer = Promise.withResolvers<boolean>();
    const react = vi.fn<MessageRowModel["actions"]["react"]>(() => answer.promise);
    const row = rowOf(fromAda("m"), { actions: { ...noActions, react } });
    const { rerender } = render(<MessageRow {...row} />);
    // Six taps make three pairs, but while the first like is under way the other two send nothing.
    for (let taps = 0; taps < 6; taps += 1) tap(article(/m/));
    expect(react.mock.calls).toEqual([[row.message, "👍"]]);
    expect(screen.queryByText("👍")).toBeTruthy();
    // Resolving with false is the refusal; act waits until the row has drawn the result.
    await act(async () => answer.resolve(false));
    expect(screen.queryByText("👍")).toBeNull();

    // With a 👍 already among the reactions another pair sends nothing, so the count of calls stays
    // at one. The chips keep the order of the map, and a count of 1 isn't written out.
    const messageReactions = new Map<MessageReaction, number>([
      ["😂", 3],
      ["👍", 1],
    ]);
    rerender(<MessageRow {...row} messageReactions={messageReactions} />);
    tap(article(/m/));
    tap(article(/m/));
    expect(react).toHaveBeenCalledTimes(1);
    expect(screen.getByText("😂 3").nextSibling?.textContent).toBe("👍");
  });

  test("of a mouse selects a word", () => {
    const react = vi.fn<MessageRowModel["actions"]["react"]>();
    render(<MessageRow {...rowOf(fromAda("m"), { actions: { ...noActions, react } })} />);
    // No touch begins before these clicks, so the detector has no start to measure from and finds
    // no tap.
    for (let clicks = 0; clicks < 2; clicks += 1) {
      fireEvent.mouseDown(article(/m/));
      fireEvent.mouseUp(article(/m/));
      fireEvent.click(article(/m/));
    }
    expect(react).not.toHaveBeenCalled();
  });
});
