import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { ProductEvent } from "#contract/messages/events.ts";

/** One thing that a bot does, after a wait in milliseconds. */
export type Step =
  | { do: "event"; type: ProductEvent["type"]; payload: object; wait: number }
  /** What others write to the bot has the role "user". */
  | { do: "say"; blocks: MessageBlock[]; role?: "user"; wait: number }
  /** Shows the block, waits for the user and goes on with the answer. */
  | { do: "ask"; block: AskBlock; wait: number }
  /** Waits for the user at the bot's computer, and goes on with "done" or "skipped". */
  | { do: "await takeover"; wait: number }
  /** Starts a run of its own, which outlasts this one. */
  | { do: "dispatch"; title: string; turn: Turn; wait: number }
  | { do: "fail"; error: string; wait: number };

export type AskBlock = Extract<MessageBlock, { kind: "ask" }>;

/**
 * What a bot does about one message. `yield` gives the message's id after a "say", and the answer
 * after an "ask", which is empty when the question was dismissed.
 */
export type Turn = Generator<Step, void, string>;

export const event = (type: ProductEvent["type"], payload: object, wait = 0): Step => ({
  do: "event",
  type,
  payload,
  wait,
});

export const ask = (block: Omit<AskBlock, "kind" | "status">): Step => ({
  do: "ask",
  block: { kind: "ask", status: "pending", ...block },
  wait: 300,
});

export const show = (...blocks: MessageBlock[]): Step => ({ do: "say", blocks, wait: 300 });

export const receive = (block: MessageBlock): Step => ({
  do: "say",
  role: "user",
  blocks: [block],
  wait: 900,
});

export const fail = (error: string): Step => ({ do: "fail", error, wait: 600 });

/** A turn that does nothing else. */
export function* failing(error: string): Turn {
  yield fail(error);
}

export function* think(wait = 700): Turn {
  yield event("thread.meta", { activity: { thinking: true } });
  yield event("thread.meta", { activity: { thinking: false } }, wait);
}

/** Writes the reply as a model would, a few letters at a time, and then sends it whole. */
export function* say(text: string, piece = 12): Turn {
  yield* write(text, piece);
  yield { do: "say", blocks: [{ kind: "text", text }], wait: 60 };
}

export function* write(text: string, piece = 12): Turn {
  const pieces = text.match(new RegExp(`[^]{1,${piece}}`, "gu")) ?? [];
  for (const delta of pieces) yield event("thread.progress", { delta, streaming: true }, 20);
}

/** Calls a tool, with a line that tells what it is about. */
export function* useTool(name: string, doing: string, duration = 1200): Turn {
  const executionId = `${name} ${doing}`;
  yield event("thread.progress", { text: doing, activity: true, tool: { name } }, 200);
  yield event("agent.tool.called", { name, executionId }, 100);
  yield event("agent.tool.completed", { executionId }, duration);
}
