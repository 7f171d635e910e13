/*
 * Grows a message block by block from pieces of text and tool calls. A piece of the same kind as
 * the last block extends it, and another kind opens a new block, so text, call, text gives three
 * blocks. The given arrays and blocks are never changed; callers must go on with the returned
 * array.
 */
import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import { toolCallRef } from "../tools/tool-calls.ts";

export type ToolStep = MessageBlockOf<"steps">["steps"][number];

/** "web_search" reads "Web search". */
export function humanizeToolName(name: string): string {
  const words = name.replaceAll("_", " ").trim().toLowerCase();
  // A name made up of underscores alone leaves no words and is shown as it came.
  return words === "" ? name : words.charAt(0).toUpperCase() + words.slice(1);
}

/** Calls with the same label in a row are one step with a count. */
export function appendToolStep(
  steps: readonly ToolStep[],
  name: string,
  actions?: readonly string[],
): ToolStep[] {
  const label = humanizeToolName(name);
  const tool = toolCallRef(name, { actions });
  const last = steps.at(-1);
  if (last?.label !== label) return [...steps, { label, count: 1, ...(tool && { tool }) }];
  // Once the last step has actions, new ones are added behind them under its first tool name.
  // Otherwise the new call's reference replaces the old one, if there is any.
  const known = last.tool?.actions;
  const combined =
    last.tool && known
      ? toolCallRef(last.tool.name, { actions: [...known, ...(actions ?? [])] })
      : (tool ?? last.tool);
  const step = { ...last, count: last.count + 1, ...(combined && { tool: combined }) };
  return [...steps.slice(0, -1), step];
}

export function appendTextSegment(blocks: readonly MessageBlock[], text: string): MessageBlock[] {
  if (text === "") return [...blocks];
  const last = blocks.at(-1);
  if (last?.kind !== "text") return [...blocks, { kind: "text", text }];
  return [...blocks.slice(0, -1), { ...last, text: last.text + text }];
}

export function appendToolCallSegment(
  blocks: readonly MessageBlock[],
  name: string,
  actions?: readonly string[],
): MessageBlock[] {
  const last = blocks.at(-1);
  if (last?.kind !== "steps") {
    return [...blocks, { kind: "steps", steps: appendToolStep([], name, actions) }];
  }
  return [...blocks.slice(0, -1), { ...last, steps: appendToolStep(last.steps, name, actions) }];
}
