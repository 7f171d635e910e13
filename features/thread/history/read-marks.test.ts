import { afterEach, expect, test, vi } from "vitest";
import { setSelectedSpace } from "#client/session/space.ts";
import { answerRequests, json } from "#tests/network.ts";
import { createReadMarks } from "./read-marks.ts";

vi.mock(import("#platform/controls/alert.tsx"), async (original) => ({
  ...(await original()),
  showAlert: vi.fn<() => void>(),
}));

afterEach(() => vi.unstubAllGlobals());

const visited = (count: number, changes = {}) => ({
  botId: "bot",
  readOnly: false,
  visit: { threadKey: "bot", focused: true, count },
  ...changes,
});

function open(changes = {}) {
  const refused = new Set<string>();
  const sent = answerRequests(({ path }) =>
    refused.has(path) ? json({}, { status: 500 }) : json({ ok: true, unreadAfterSeq: 7 }),
  );
  const onRead = vi.fn<(visit: number, boundary: object) => void>();
  const onUnread = vi.fn<(visit: number, messageId: string) => void>();
  const marks = createReadMarks({ latest: visited(1, changes), onRead, onUnread });
  const calls = () => sent.map(({ path }) => path.replace("/rpc/threads/", ""));
  return { marks, refused, sent, calls, onRead, onUnread };
}

test("a visit is marked once, and a bunch of new messages once more", async () => {
  const { marks, calls, onRead } = open();
  marks.markReadIfVisible();
  marks.markReadIfVisible();
  await vi.waitFor(() => expect(onRead).toHaveBeenCalledWith(1, { visit: 1, seq: 7 }));
  expect(calls()).toEqual(["markRead"]);
  for (let message = 0; message < 20; message += 1) {
    marks.readVisibleTarget.current = null;
    marks.markReadIfVisible();
  }
  await vi.waitFor(() => expect(calls()).toEqual(["markRead", "markRead", "markRead"]));
});

test("what is to stay unread stays so until the next visit", async () => {
  const { marks, calls, onUnread } = open();
  marks.markUnreadFrom({ id: "m1" });
  marks.markReadIfVisible();
  await vi.waitFor(() => expect(onUnread).toHaveBeenCalledWith(1, "m1"));
  expect(calls()).toEqual(["markUnread"]);
  marks.update(visited(2));
  marks.markReadIfVisible();
  await vi.waitFor(() => expect(calls()).toEqual(["markUnread", "markRead"]));
});

test("a mark that waits for its turn stays in its space", async () => {
  const { marks, sent, onRead, onUnread } = open();
  setSelectedSpace("here");
  marks.markReadIfVisible();
  marks.markUnreadFrom({ id: "m1" });
  onRead.mockImplementation(() => setSelectedSpace("there"));
  await vi.waitFor(() => expect(onUnread).toHaveBeenCalled());
  expect(sent.map(({ headers }) => headers.get("x-tovela-space-id"))).toEqual(["here", "here"]);
});

test("after a failure the next occasion tries again", async () => {
  const { marks, refused, calls } = open();
  refused.add("/rpc/threads/markRead").add("/rpc/threads/markUnread");
  marks.markReadIfVisible();
  await vi.waitFor(() => expect(marks.readVisibleTarget.current).toBeNull());
  marks.markUnreadFrom({ id: "m1" });
  await vi.waitFor(() => expect(calls()).toHaveLength(2));
  await vi.waitFor(() => {
    marks.markReadIfVisible();
    expect(calls()).toEqual(["markRead", "markUnread", "markRead"]);
  });
});

test.each([
  { readOnly: true },
  { visit: { threadKey: "bot", focused: false, count: 1 } },
  { botId: undefined },
])("nothing is marked with %o", (changes) => {
  const { marks } = open(changes);
  marks.markReadIfVisible();
  expect(marks.readVisibleTarget.current).toBeNull();
});

test("nothing is marked while the app is in the background", async () => {
  const { marks, calls } = open();
  vi.stubGlobal("document", { visibilityState: "hidden" });
  marks.markReadIfVisible();
  expect(marks.readVisibleTarget.current).toBeNull();
  vi.stubGlobal("document", { visibilityState: "visible" });
  marks.markReadIfVisible();
  await vi.waitFor(() => expect(calls()).toEqual(["markRead"]));
});
