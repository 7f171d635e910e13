/*
 * Plays the events of a list, such as layouts, drags and new messages, into a fresh
 * ThreadScrollBehavior and checks the command it returns and the state it keeps. No list is drawn,
 * so the distances are plain numbers in points from the newest end. A gesture takes a drag start,
 * a scroll, a drag end and then the momentum end, and the order matters, since a message is
 * answered differently while a gesture is under way.
 */
import { beforeEach, describe, expect, test } from "vitest";
import { latestThreadRowKey } from "./latest-row.ts";
import { ThreadScrollBehavior } from "./thread-scroll-behavior.ts";

const attached = { detached: false, unread: false };
const theirs = (id: string, unsent: string[] = []) => latestThreadRowKey(id, unsent);
const own = (id: string, unsent: string[] = []) => latestThreadRowKey(id, unsent, true);

let list: ThreadScrollBehavior;

beforeEach(() => {
  list = new ThreadScrollBehavior();
  list.openThread("bot");
});

/** A thread of 2,000 points in a view of 500, at its newest end. */
function open() {
  // The height has to come before the message: a first message is answered with "jump" once the
  // list was laid out, and with nothing before that.
  list.onLayout(500);
  list.onContentSizeChanged(2000);
  expect(list.onContentChanged(false, theirs("m1"))).toBe("jump");
}

/**
 * The gesture is still open afterwards, because the end of a drag doesn't end the glide. A test
 * calls onUserMomentumEnd itself to let the list come to rest.
 */
function scrollTo(distance: number) {
  list.onUserDragStart();
  list.onUserScroll(distance);
  list.onUserDragEnd();
}

test("a thread whose messages come before its first layout opens with that", () => {
  expect(list.onContentChanged(false, theirs("m1"))).toBeUndefined();
  expect(list.onLayout(500)).toBe("jump");
});

test("within 80 points of its end the list follows, further up it tells of new messages", () => {
  open();
  scrollTo(80);
  expect(list.onUserMomentumEnd()).toBeUndefined();
  expect(list.onContentChanged(false, theirs("m2"))).toBe("smooth");
  scrollTo(81);
  list.onUserMomentumEnd();
  expect(list.state()).toEqual({ detached: true, unread: false });
  expect(list.onContentChanged(false, theirs("m3"))).toBeUndefined();
  expect(list.onLayout()).toBeUndefined();
  expect(list.state()).toEqual({ detached: true, unread: true });
  expect([list.jumpToLatest(), list.state()]).toEqual(["smooth", attached]);
});

// The message is held back until the list rests. At 40, within the 80 points, it is followed then;
// at 200 the reader has left the end, so it turns into the unread mark.
test.each([
  { settles: 40, command: "smooth", state: attached },
  { settles: 200, command: undefined, state: { detached: true, unread: true } },
])("a message during a gesture that settles at $settles", ({ settles, command, state }) => {
  open();
  list.onUserDragStart();
  expect(list.onContentChanged(false, theirs("m2"))).toBeUndefined();
  list.onUserDragEnd();
  list.onUserScroll(settles);
  expect(list.onUserMomentumEnd()).toBe(command);
  expect(list.state()).toEqual(state);
});

describe("the user's own message", () => {
  test.each([
    { from: 0, command: "smooth" },
    { from: 300, command: "jump" },
  ])("is followed from $from until the server's copy is there", ({ from, command }) => {
    open();
    scrollTo(from);
    list.onUserMomentumEnd();
    expect(list.onOwnSend()).toBe(command);
    // The newest id is still "m1" here, so it is the added unsent key "a" that brings the command.
    // The server's copy "m2" ends the following but is still answered with the same command, and
    // the next scroll to 900 counts again.
    expect(list.onContentChanged(false, theirs("m1", ["a"]))).toBe(command);
    expect(list.onUserScroll(900)).toEqual(attached); // still on its way there
    expect(list.onContentChanged(false, own("m2"))).toBe(command);
    expect(list.onUserScroll(900).detached).toBe(true);
  });

  test("is let go when the reader scrolls", () => {
    open();
    list.onOwnSend();
    // The start of the drag drops the following. Otherwise the 300 points would be ignored and the
    // list would stay attached.
    scrollTo(300);
    expect(list.onUserMomentumEnd()).toBeUndefined();
    expect(list.state().detached).toBe(true);
  });
});

test("an older page neither follows nor counts as new", () => {
  open();
  // A suppressed call returns before "m2" is remembered, so "m1" is no change in the next call.
  expect(list.onContentChanged(true, theirs("m2"))).toBeUndefined();
  expect(list.onContentChanged(false, theirs("m1"))).toBeUndefined();
  expect(list.state()).toEqual(attached);
});

test("a thread shorter than its view can't be left", () => {
  open();
  // The farthest distance is the larger of 0 and 300 - 500, so the 200 points are cut to 0.
  list.onContentSizeChanged(300);
  expect(list.onUserScroll(200)).toEqual(attached);
});
