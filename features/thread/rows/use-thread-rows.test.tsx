/*
 * Checks what a thread's rows show and how seldom they are drawn again. The first suite renders a
 * whole list with useThreadRows, feeds it a reply that grows and logs each row that React draws.
 * The second goes through rowOf, which runs the same transcript and thread hooks without drawing
 * and returns the model of one row. The last two tests cover callbacks that keep their identity
 * across renders, and a voice call shown as a single card. Messages and threads come from the
 * fixture, and chatWithAda supplies the rest of the hook input.
 */
import { render, renderHook, screen } from "@testing-library/react";
import { Fragment, memo, Profiler } from "react";
import { describe, expect, test, vi } from "vitest";
import type { ThreadListItem } from "#features/voice/voice-chats.ts";
import type { LoadedMessage, LoadedRun, LoadedThread } from "#shared/thread/loaded-thread.ts";
import { useThreadTranscript } from "../history/use-thread-transcript.ts";
import { messageRowModel } from "./row-model.ts";
import { chatWithAda, fromAda, fromUser, noActions, threadOf } from "./rows.fixture.ts";
import { useLatestRowActions } from "./use-latest-row-actions.ts";
import { type ThreadRowsInput, useRowThread } from "./use-row-thread.ts";
import { type ThreadRows, useThreadRows } from "./use-thread-rows.tsx";

// It starts the app's development tools, which need a bundler.
vi.mock("expo-image", () => ({ Image: "img" }));
// Vitest hoists vi.mock above the imports, so the rows imported at the top already load this
// replacement.
vi.mock("expo-router", () => import("#tests/router.ts"));

describe("while a reply grows", () => {
  /** One of everything that the rows of a thread are worked out from. */
  const settled = [
    fromUser("question"),
    fromAda("answer"),
    fromUser("like", { replyToMessageId: "answer", blocks: [{ kind: "text", text: "👍" }] }),
    fromUser("follow-up", { replyToMessageId: "answer" }),
    fromUser("spoken", { callId: "call", runId: "talk" }),
    fromAda("heard", { runId: "talk" }),
    fromAda("new bot", {
      blocks: [{ kind: "child_bot", botId: "bo", name: "Bo", status: "created" }],
    }),
    fromAda("presents Bo"),
    fromAda("from Bo", {
      runId: "peer",
      blocks: [{ kind: "bot_message_received", fromBotId: "bo", fromBotName: "Bo", text: "Hi" }],
    }),
    fromAda("folded", { runId: "peer" }),
    fromAda("task", {
      blocks: [{ kind: "background_task", runId: "work", title: "Digging", status: "running" }],
    }),
  ];
  // The id matches the runId of the live message in growing, which ties the growing text to this
  // run.
  const run: LoadedRun = { id: "reply", botId: "ada", status: "running" };

  /** Runs and members are new objects each time, as after a refresh. */
  function growing(text: string): LoadedThread {
    // Only this message is a new object with each call. The settled ones are spread from one array
    // built once, so they keep their identity and their rows can be skipped.
    const live = fromAda("progress:reply", { runId: run.id, blocks: [{ kind: "progress", text }] });
    const members = [{ botId: "ada", name: "Ada", color: "#9B5CF6" }];
    return threadOf([...settled, live], { run: { ...run }, activeRuns: [{ ...run }], members });
  }

  test("its row alone is drawn again", () => {
    // Ids of the rows in the order in which React drew them, filled by the Profiler in each row.
    const drawn: string[] = [];
    // Collects each identity of renderMessageRow that is seen. One entry after three renders means
    // the callback never changed.
    const renderers = new Set<unknown>();

    interface RowProps {
      item: ThreadListItem;
      /**
       * memo compares this by identity, so a new renderItem would draw all rows again even with
       * unchanged items.
       */
      draw: ThreadRows["renderItem"];
    }
    /** As the list does it. */
    const Row = memo(function Row({ item, draw }: RowProps) {
      // A call is made of several messages, so it is logged under the key of its list item, as in
      // "call:call".
      const id = item.kind === "message" ? item.message.id : item.key;
      // onRender fires only when something inside the Profiler was rendered. A row that memo skips
      // therefore leaves no entry in the log.
      return (
        <Profiler id={id} onRender={() => void drawn.push(id)}>
          {draw({ item })}
        </Profiler>
      );
    });

    function List({ snap }: { snap: LoadedThread }) {
      const transcript = useThreadTranscript(snap.messages);
      const { liveItems, ...rows } = useThreadRows({ ...chatWithAda, snap, transcript });
      renderers.add(rows.renderMessageRow);
      // liveItems is newest first. Turned round, the log reads from oldest to newest, and the
      // growing reply stays at the last index, so the index keys hold still between renders.
      return liveItems
        .toReversed()
        .map((item, index) => <Row key={index} item={item} draw={rows.renderItem} />);
    }

    const { rerender } = render(<List snap={growing("One")} />);
    // Twelve messages give eight rows. "like" is a bare emoji in reply to "answer", and "new bot"
    // and "folded" get no row of their own, which leaves nine; "spoken" and "heard" then merge
    // into one call.
    expect(drawn).toEqual([
      "question",
      "answer",
      "follow-up",
      "call:call",
      "presents Bo",
      "from Bo",
      "task",
      "progress:reply",
    ]);
    // Forgets the first drawing, so that what follows logs only the updates.
    drawn.length = 0;
    for (const text of ["One two", "One two three"]) rerender(<List snap={growing(text)} />);
    // Two updates give two entries, both of the live reply. An entry of another row would mean
    // that a refresh with new run and member objects had reached settled rows.
    expect(drawn).toEqual(["progress:reply", "progress:reply"]);
    // Guards against passing by drawing too little: the last text must really be on screen.
    expect(screen.queryByText(/One two three/)).toBeTruthy();
    expect(renderers.size).toBe(1);
  });
});

/**
 * Puts the message at the end of a thread and returns the model of its row. The second argument
 * sets fields of the thread, the third overrides the input of the hook.
 */
function rowOf(
  message: LoadedMessage,
  { messages = [], ...more }: Partial<LoadedThread> = {},
  change: Partial<ThreadRowsInput> = {},
) {
  const snap = threadOf([...messages, message], more);
  const { result } = renderHook(() => {
    // inGroup goes to the transcript as well as to the row thread, so that both are worked out for
    // the same kind of chat.
    const transcript = useThreadTranscript(snap.messages, change.inGroup);
    // The second argument is the id of the newest message, which useThreadRows would pass. None of
    // these cases gives one.
    return useRowThread({ ...chatWithAda, snap, transcript, ...change }, undefined);
  });
  return messageRowModel(result.current, message);
}

/**
 * A user's message that replies to "target". Whether a message with that id is loaded depends on
 * the case.
 */
const reply = (change: Partial<LoadedMessage>) =>
  fromUser("reply", { replyToMessageId: "target", ...change });

describe("a row knows of its thread", () => {
  const members = [{ botId: "bo", name: "Bo", color: "#FF0000" }];
  // Each case holds its name, the other loaded messages, the reply, the expected author and the
  // expected text. With the target loaded, both come from it. Without it, the role in replyPreview
  // still tells "You", and its empty text gives undefined; with no preview either, the author
  // falls back to the display name of the thread.
  test.each<[string, LoadedMessage[], LoadedMessage, string, string | undefined]>([
    ["a loaded message", [fromAda("target")], reply({}), "Ada", "target"],
    ["a member's", [fromAda("target", { botId: "bo" })], reply({}), "Bo", "target"],
    ["one's own", [fromUser("target")], reply({}), "You", "target"],
    [
      "one's own, not loaded",
      [],
      reply({ replyPreview: { role: "user", text: "" } }),
      "You",
      undefined,
    ],
    ["an unknown one", [], reply({}), "The thread", undefined],
  ])("who is replied to: %s", (_name, messages, message, author, text) => {
    const row = rowOf(message, { messages, members }, { displayName: "The thread" });
    expect([row.replyAuthor, row.replyFallbackText]).toEqual([author, text]);
  });

  test("the bot at work stands beside its live reply alone, and not in groups", () => {
    const live = fromAda("progress:run", { runId: "run" });
    const run: LoadedRun = { id: "run", botId: "ada", status: "running" };
    const working = { run, members: [{ botId: "ada", name: "Ada", color: "#00FF00" }] };
    // The colour is that of the member whose botId equals the run's, here "#00FF00".
    expect(rowOf(live, working)).toMatchObject({
      activityBotId: "ada",
      activityColor: "#00FF00",
      activityStatus: "running",
    });
    expect(rowOf(live, working, { inGroup: true }).activityBotId).toBeUndefined();
    // The run is still going, yet a message that is not its live reply gets no bot beside it.
    expect(rowOf(fromAda("done"), working).activityBotId).toBeUndefined();
  });

  test("the reply of a background task says which one it is", () => {
    const live = fromAda("progress:run", { runId: "run" });
    const run: LoadedRun = {
      id: "run",
      status: "running",
      executionKind: "task",
      title: "Digging",
    };
    // run is null here, so the title can only have been found among activeRuns by the runId of the
    // message.
    expect(rowOf(live, { run: null, activeRuns: [run] }).liveLabel).toBe(
      "Background task · Digging",
    );
    // Same run, but the message id is "done" instead of "progress:run", so it is no live reply and
    // gets no label.
    expect(
      rowOf(fromAda("done", { runId: "run" }), { activeRuns: [run] }).liveLabel,
    ).toBeUndefined();
  });

  test("a question of a waiting run takes an answer, unless the thread can only be read", () => {
    // The question carries the runId of the run, which is how the row finds out whether that run
    // still waits.
    const ask = fromAda("ask", { runId: "run", blocks: [{ kind: "ask", text: "Which?" }] });
    const run: LoadedRun = { id: "run", status: "waiting_input" };
    expect(rowOf(ask, { run })).toMatchObject({ canAnswer: true, waitingForUser: true });
    // That of an archived bot can be answered once the bot is back.
    expect(rowOf(ask, { cursor: 1, run }, { readOnly: true }).canAnswer).toBeUndefined();

    const asking: LoadedRun = { ...run, status: "running" };
    // canAnswer has three values, and these threads give undefined, which is neither yes nor no:
    // one is given no run, the other has a run that is still running while the question is there.
    const unsure: Partial<LoadedThread>[] = [{}, { cursor: 1, run: asking }];
    for (const known of unsure) expect(rowOf(ask, known).canAnswer).toBeUndefined();
    // A cancelled run settles the matter. The result is false and not undefined, so toBe(false)
    // must stay strict.
    expect(rowOf(ask, { cursor: 1, run: { ...run, status: "cancelled" } }).canAnswer).toBe(false);
  });
});

test("rows keep their callbacks, which do what the screen said last", () => {
  const jumps: string[] = [];
  // Makes a set of actions whose jump writes down which screen it came from.
  const jumpIn = (screenName: string) => ({
    ...noActions,
    jump: (id: string) => void jumps.push(`${screenName} ${id}`),
  });
  const { result, rerender } = renderHook(useLatestRowActions, { initialProps: jumpIn("first") });
  // Taken from the first render and called after the second, as a row does that was not drawn
  // again in between.
  const { jump } = result.current;
  rerender(jumpIn("second"));
  jump("m");
  // The same function must come back, or rows holding it would be drawn again; the log then shows
  // that it reached the second screen's action.
  expect(result.current.jump).toBe(jump);
  expect(jumps).toEqual(["second m"]);
});

test("a call stands in the list as one card, between what is unread in it and what it asks", () => {
  const messages = [
    fromUser("before", { seq: 1 }),
    fromUser("spoken", { seq: 2, callId: "call", runId: "talk" }),
    fromAda("heard", { seq: 3, runId: "talk" }),
    fromAda("ask", {
      seq: 4,
      runId: "talk",
      blocks: [{ kind: "ask", text: "Which city?", input: "text", status: "pending" }],
    }),
  ];
  // The run waits for input, which lets the question inside the call offer its answer button.
  const snap = threadOf(messages, { run: { id: "talk", status: "waiting_input" } });
  function List() {
    const transcript = useThreadTranscript(messages);
    // Read up to seq 2, so the first unread message is seq 3, in the middle of the call that spans
    // 2 to 4. The divider cannot stand inside the card and is expected beside it.
    const rows = useThreadRows({ ...chatWithAda, snap, transcript, readSeq: 2 });
    return rows.liveItems.map((item, index) => (
      <Fragment key={index}>{rows.renderItem({ item })}</Fragment>
    ));
  }
  render(<List />);
  expect(screen.queryByText("heard")).toBeTruthy(); // the summary
  // getByRole throws on no match and on several, so this and the two lines below also prove that
  // the divider, the card and the question each appear once.
  expect(screen.getByRole("separator", { name: "New messages" })).toBeTruthy();
  expect(screen.getByRole("button", { name: "Show transcript" })).toBeTruthy();
  expect(screen.getByRole("button", { name: "Send answer" })).toBeTruthy();
});
