/*
 * Drives the store with events and snapshots and checks the activity it gives for one bot. Each
 * test starts with an empty store and a sequence count of zero. The helpers send the next event as
 * the source "feed" and return the bot's activity right after it, so a test reads as a list of
 * events with the state expected after each.
 */
import { beforeEach, describe, expect, test, vi } from "vitest";
import { createLogoAvatarActivityStore } from "./activity-store.ts";
import type { ActivityEvent } from "./activity.ts";

let store = createLogoAvatarActivityStore();
let seq = 0;

beforeEach(() => {
  store = createLogoAvatarActivityStore();
  seq = 0;
});

function happens(
  type: ActivityEvent["type"],
  payload: ActivityEvent["payload"] = {},
  runId = "run",
) {
  // Must rise before the event is sent, since the store skips a number that it has already passed.
  seq += 1;
  store.apply("feed", { threadId: "t", botId: "bot", runId, seq, type, payload });
  return store.getActivity("bot");
}

const call = (name: string, executionId = name) =>
  happens("agent.tool.called", { name, executionId });
const done = (executionId: string) => happens("agent.tool.completed", { executionId });
const think = (thinking: unknown) => happens("thread.meta", { activity: { thinking } });
const write = (delta: string) => happens("thread.progress", { delta, streaming: true });

describe("what a bot is doing", () => {
  test("follows the events of its run", () => {
    expect(happens("run.started", { trigger: "user" })).toBe("working");
    expect(think(true)).toBe("thinking");
    expect(think("yes")).toBe("thinking");
    expect(call("read_file")).toBe("reading");
    expect(call("browser_act")).toBe("computer");
    // Thinking is ignored while a tool call is under way.
    expect(think(true)).toBe("computer");
    expect(done("browser_act")).toBe("reading");
    expect(write("Hello")).toBe("reading");
    // The text that came during the call was remembered, and shows once no call is left.
    expect(done("read_file")).toBe("writing");
    expect(happens("thread.progress", { text: "Reading…", activity: true })).toBe("working");
    expect(happens("run.waiting_input")).toBe("waiting");
    expect(happens("computer.takeover.released")).toBe("working");
    expect(happens("run.failed")).toBe("error");
    // The failed run is still on record, but a live run counts before any finished one.
    expect(happens("run.started", {}, "next")).toBe("working");
    expect(happens("run.completed", {}, "next")).toBe("idle");
  });

  test("of several runs the most telling one counts, and none in the background", () => {
    happens("run.started");
    write("Hello");
    happens("run.started", {}, "other");
    expect(happens("agent.tool.called", { name: "shell", executionId: "x" }, "other")).toBe(
      "computer",
    );
    happens("run.completed", {}, "other");
    happens("run.completed");
    expect(happens("run.started", { trigger: "tickets" }, "tickets")).toBe("idle");
  });

  test("listeners hear of a change, and of nothing else", () => {
    const listener = vi.fn<() => void>();
    const unsubscribe = store.subscribe(listener);
    happens("run.started");
    write("Hello");
    write(" there");
    // Number 1 lies behind the thread's cursor of 3, so this failure is skipped. The two calls
    // come from the start and the first piece of text.
    store.apply("feed", { threadId: "t", botId: "bot", runId: "run", seq: 1, type: "run.failed" });
    expect(listener).toHaveBeenCalledTimes(2);
    unsubscribe();
    happens("thread.cleared");
    expect([listener.mock.calls.length, store.getActivity("bot", "running")]).toEqual([2, "idle"]);
  });

  test("is known only while a source feeds the thread", () => {
    const run = { id: "run", botId: "bot", status: "waiting_input" as const };
    const snapshot = { threadId: "t", cursor: 5, run };
    // No source feeds the thread yet, so this leaves no trace and the fallback status decides.
    store.reconcile(snapshot);
    expect(store.getActivity("bot", "leased")).toBe("working");
    store.hydrate("feed", snapshot);
    // Cursor 5 is not newer, so the missing run changes nothing, yet "second" now owns the thread
    // too and keeps it alive after "feed" is reset.
    store.hydrate("second", { ...snapshot, cursor: 5, run: null });
    expect(store.getActivity("bot", "leased")).toBe("waiting");
    store.resetSource("feed");
    expect(store.getActivity("bot")).toBe("waiting");
    store.resetSource("second");
    expect(store.getActivity("bot")).toBe("idle");
  });
});
