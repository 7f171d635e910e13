import { describe, expect, test } from "vitest";
import { cloudAgentHttpsUrl, updateCloudAgentMessages } from "./cloud-agents.ts";
import { putLiveMessage, liveActivity, takeLiveMessage } from "./live-messages.ts";
import type { LoadedMessage, LoadedThread } from "./loaded-thread.ts";
import { keepMessageIdentity } from "./message-identity.ts";
import { withLiveStreamingProgress } from "./response-streaming.ts";
import { runFailureError, settleRunSubagents } from "./run-events.ts";

const text = (id: string, fields: Partial<LoadedMessage> = {}): LoadedMessage => ({
  id,
  role: "bot",
  blocks: [{ kind: "text", text: id }],
  ...fields,
});

const thread = (...messages: LoadedMessage[]): LoadedThread => ({
  threadId: "t",
  cursor: 1,
  olderCursor: null,
  run: null,
  messages,
});

const put = (messages: LoadedMessage[], ...pieces: LoadedMessage[]) =>
  pieces.reduce(putLiveMessage, messages).map(({ id }) => id);

describe("live messages in a thread", () => {
  test("are taken out with those that no run will ever end", () => {
    const messages = [
      text("one"),
      text("progress:a", { runId: "a" }),
      text("progress:event"),
      text("two"),
      text("subagent:x"),
    ];
    const { previous, remaining } = takeLiveMessage(messages, "progress:a");
    expect(previous).toBe(messages[1]);
    expect(remaining).toEqual([messages[0], messages[3], messages[4]]);
    expect(takeLiveMessage(remaining, "progress:a").remaining).toBe(remaining);
  });

  test("keep their places side by side, below what was written since", () => {
    const live = (id: string, runId: string) => text(id, { runId });
    const a = live("progress:a", "a");
    const b = live("progress:b", "b");
    const helper = live("subagent:x", "a");
    expect(put([text("one")], a, b, a, b, a)).toEqual(["one", a.id, b.id]);
    expect(put([a, b, text("two")], b, a, b)).toEqual(["two", b.id, a.id]);
    expect(put([a, b], helper, a, helper, b, a)).toEqual([b.id, helper.id, a.id]);
  });

  test("are found without a walk through the thread", () => {
    let reads = 0;
    const settled = Array.from({ length: 5000 }, (_, index) => ({
      ...text(""),
      get id() {
        reads += 1;
        return `message-${index}`;
      },
    }));
    let messages: LoadedMessage[] = settled;
    for (let piece = 0; piece < 100; piece += 1) {
      messages = putLiveMessage(messages, text("progress:a", { runId: "a" }));
    }
    expect(messages).toHaveLength(5001);
    expect(reads).toBeLessThanOrEqual(2 * settled.length);
  });

  test("tell what the latest turn is doing", () => {
    const doing = { kind: "progress", text: " Reading… ", activity: true } as const;
    const live = text("progress:a", { blocks: [doing] });
    expect(liveActivity([live, text("subagent:x")])).toEqual({ text: "Reading…" });
    expect(liveActivity([live, text("progress:b")])).toBeUndefined();
    // It keeps its place above the other.
    expect(
      liveActivity(
        putLiveMessage([live, text("progress:b", { runId: "b" })], { ...live, runId: "a" }),
      ),
    ).toEqual({ text: "Reading…" });
  });
});

describe("with streaming off", () => {
  const steps = { kind: "steps", steps: [{ label: "Shell", count: 1 }] } as const;
  const reply = (delta: string) =>
    text("progress:a", {
      blocks: [
        { ...steps, steps: [...steps.steps] },
        { kind: "text", text: delta },
      ],
    });

  test("a reply without steps isn't there at all", () => {
    const shown = withLiveStreamingProgress(thread(text("one"), text("progress:a")), false);
    expect(shown.messages.map(({ id }) => id)).toEqual(["one"]);
  });

  test("a reply that grows unseen stays the same message", () => {
    const first = reply("On");
    const longer = { ...first, blocks: [first.blocks[0]!, { kind: "text" as const, text: "One" }] };
    const [before, after] = [first, longer].map(
      (message) => withLiveStreamingProgress(thread(message), false).messages[0],
    );
    expect(before?.blocks).toEqual([steps]);
    expect(after).toBe(before);
  });

  test("a thread without a running reply stays the same", () => {
    const quiet = thread(text("one"), text("subagent:x"));
    expect(withLiveStreamingProgress(quiet, false)).toBe(quiet);
  });
});

test("a fetched thread brings only changed messages anew", () => {
  const shown = thread(text("one", { callId: undefined }), text("two"), text("three"));
  const edited = text("two", { blocks: [] });
  const fresh = thread(text("one"), edited, text("three"), text("four"));
  const kept = keepMessageIdentity(fresh, shown).messages;
  expect(kept[0]).toBe(shown.messages[0]);
  expect(kept[1]).toBe(edited);
  expect(kept[2]).toBe(shown.messages[2]);
  expect(kept).toHaveLength(4);
});

test("only the running subagents of the run are stopped", () => {
  const agent = { kind: "subagent", agentId: "x", name: "", task: "", status: "running" } as const;
  const messages = [
    text("subagent:x", { runId: "a", blocks: [agent] }),
    text("subagent:y", { runId: "b", blocks: [agent] }),
  ];
  const settled = settleRunSubagents(messages, "a");
  expect(settled[0]?.blocks).toEqual([{ ...agent, status: "failed", result: "stopped" }]);
  expect(settled[1]).toBe(messages[1]);
  expect(settleRunSubagents(settled, "a")).toBe(settled);
});

test("a cloud agent's card is renewed where it stands, without unsafe addresses", () => {
  const card = {
    kind: "cloud_agent",
    agentId: "x",
    title: "Fix",
    status: "running",
    url: "",
  } as const;
  const messages = [text("one", { blocks: [card] }), text("two")];
  const url = "https://user:secret@agents.example/x";
  const prUrl = "https://agents.example/pull/1";
  const payload = { messageId: "two", agentId: "x", status: "finished", url, prUrl };
  const updated = updateCloudAgentMessages(messages, payload);
  const renewed = { ...card, title: "Cloud agent", status: "finished", prUrl };
  expect(updated).toEqual([{ ...messages[0], blocks: [renewed] }, messages[1]]);
  expect(cloudAgentHttpsUrl("http://agents.example")).toBeUndefined();
});

const failed = (error: unknown) => runFailureError({ type: "run.failed", payload: { error } });

const chain = (reason: string) =>
  JSON.stringify({
    modelFallbackVersion: 1,
    primaryError: reason,
    backups: [{ provider: "p", modelId: "m", reason, status: "failed" }],
  });

test("the error of a failed run is cut, also within a chain of backups", () => {
  const long = "x".repeat(301);
  const short = `${"x".repeat(300)}…`;
  expect([failed(` ${long} `), failed("  "), failed(undefined)]).toEqual([short, null, null]);
  expect(failed(chain(long))).toBe(chain(short));
  expect(runFailureError({ type: "run.completed", payload: { error: "x" } })).toBeNull();
});
