import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import type { StoredToolCallRef, ToolCallRef } from "#contract/messages/tool-refs.ts";
import { toolCallRef } from "../tools/tool-calls.ts";
import type { EventPayload } from "./loaded-thread.ts";
import { isToolCallRef, payloadText } from "./payload.ts";
import { appendTextSegment, appendToolCallSegment } from "./segments.ts";

/**
 * The reply of a running turn, folded from its events. At most one "progress" block stands at its
 * end: text still being written, or a line about what the bot is doing, with the tools called since.
 */
export type LiveUpdate =
  | { type: "progress"; payload: EventPayload }
  | { type: "tool"; name: string; actions?: string[] };

export function progressMessageId(event: { runId?: string; id?: string }): string {
  return `progress:${event.runId ?? event.id ?? "live"}`;
}

export function liveToolUpdate(payload?: EventPayload): LiveUpdate {
  const listed: unknown[] = Array.isArray(payload?.["actions"]) ? payload["actions"] : [];
  const actions = listed.filter((action) => typeof action === "string");
  const name = payloadText(payload, "name");
  return { type: "tool", name, ...(actions.length > 0 && { actions }) };
}

export function progressMessageText(payload: EventPayload, before = ""): string {
  const { delta } = payload;
  return typeof delta === "string" ? before + delta : payloadText(payload, "text");
}

const closingMarks = `"'”’)]`;

/** Reads from the end: a reply grows long, and each piece of it asks. */
export function endsSentence(text: string): boolean {
  let end = text.length;
  while (end > 0 && text.charAt(end - 1).trim() === "") end -= 1;
  if (end === 0) return true;
  while (end > 0 && closingMarks.includes(text.charAt(end - 1))) end -= 1;
  return end > 0 && ".!?".includes(text.charAt(end - 1));
}

function lastLine(blocks: readonly MessageBlock[]): MessageBlockOf<"progress"> | undefined {
  const last = blocks.at(-1);
  return last?.kind === "progress" ? last : undefined;
}

function pendingTools(line?: MessageBlockOf<"progress">): readonly StoredToolCallRef[] {
  return line?.pendingTools ?? line?.pendingToolNames?.map((name) => ({ name })) ?? [];
}

function withToolCalls(blocks: MessageBlock[], tools: readonly StoredToolCallRef[]) {
  return tools.reduce(
    (steps, { name, actions }) => appendToolCallSegment(steps, name, actions),
    blocks,
  );
}

/** Reply text and activity lines never run into one another: the earlier one is closed first. */
function beforeProgress(blocks: MessageBlock[], payload: EventPayload): MessageBlock[] {
  const line = lastLine(blocks);
  if (payload["reset"] === true) {
    const steps = blocks.filter(({ kind }) => kind !== "text" && kind !== "progress");
    return withToolCalls(steps, pendingTools(line));
  }
  const isActivity = payload["activity"] === true;
  if (!line || (line.activity === true) === isActivity) return blocks;
  const base = blocks.slice(0, -1);
  return withToolCalls(isActivity ? appendTextSegment(base, line.text) : base, pendingTools(line));
}

function lineText(base: readonly MessageBlock[], before: string, payload: EventPayload): string {
  const text = progressMessageText(payload, before);
  if (typeof payload["delta"] === "string" || payload["activity"] === true) return text;
  // The whole reply so far, of which the text blocks already hold the beginning.
  return text.slice(
    base.reduce(
      (length, block) => (block.kind === "text" ? length + block.text.length : length),
      0,
    ),
  );
}

function pendingFields(tools: readonly StoredToolCallRef[]) {
  if (tools.length === 0) return {};
  const pendingToolNames = tools.map(({ name }) => name);
  if (!tools.some(({ actions }) => actions)) return { pendingToolNames };
  const refs = tools.flatMap(({ name, actions }) => toolCallRef(name, { actions }) ?? []);
  return { pendingToolNames, ...(refs.length === tools.length && { pendingTools: refs }) };
}

/** Costs the same however long the reply already is. */
export function reduceLiveMessageBlocks(
  blocks: MessageBlock[],
  update: LiveUpdate,
): MessageBlock[] {
  const payload = update.type === "progress" ? update.payload : undefined;
  const start = payload ? beforeProgress(blocks, payload) : blocks;
  const line = lastLine(start);
  const base = line ? start.slice(0, -1) : [...start];
  const text = payload ? lineText(base, line?.text ?? "", payload) : (line?.text ?? "");
  const isActivity = payload ? payload["activity"] === true : line?.activity === true;
  const { name, actions } = update.type === "tool" ? update : {};
  const called = name === undefined ? [] : [{ name, ...(actions && { actions }) }];
  const pending = [...pendingTools(line), ...called];

  // A call in the middle of a sentence waits for its end, so that no step splits it.
  if (pending.length > 0 && endsSentence(text)) {
    return withToolCalls(isActivity ? base : appendTextSegment(base, text), pending);
  }
  if (text === "") return base;
  const tool = payload ? payload["tool"] : line?.tool;
  const activity = isActivity && {
    activity: true as const,
    ...(isToolCallRef(tool) && { tool }),
  };
  return [...base, { kind: "progress", text, ...activity, ...pendingFields(pending) }];
}

/** Whether the bot is writing its reply right now. */
export function liveMessageComposing(blocks: readonly MessageBlock[]): boolean {
  const line = lastLine(blocks);
  return (
    line !== undefined &&
    line.activity !== true &&
    (line.pendingToolNames ?? []).length === 0 &&
    line.text.trim() !== ""
  );
}

/** What the bot says that it is doing. */
export interface LiveActivity {
  text: string;
  tool?: ToolCallRef;
}

export function blocksActivity(blocks: readonly MessageBlock[]): LiveActivity | undefined {
  const line = lastLine(blocks);
  const text = line?.activity === true ? line.text.trim() : "";
  return text === "" ? undefined : { text, ...(line?.tool && { tool: line.tool }) };
}

export function isToolActivityBlock(block: MessageBlock): boolean {
  return block.kind === "steps" || (block.kind === "progress" && block.activity === true);
}

export function isRetiredImportSetup(block: MessageBlock): boolean {
  return block.kind === "import_setup" && (block.undone === true || block.items.length === 0);
}
