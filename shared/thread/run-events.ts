/*
 * Tells what a thread event means for its run, and turns event payloads into subagent blocks and
 * readable errors. The functions share no state: each works on its arguments alone, and settling
 * subagents returns copies instead of changing the messages it is given.
 */
import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import { modelFallbackFailure, parseModelFallbackFailure } from "../runs/model-fallback.ts";
import { preserveIdentitySource } from "../text/identity-source.ts";
import { mapChanged } from "./keep-identity.ts";
import type { EventPayload, LoadedMessage, ThreadEvent } from "./loaded-thread.ts";
import { optionalText, payloadText } from "./payload.ts";

export function isRunTerminalEvent({ type }: Pick<ThreadEvent, "type">): boolean {
  return type === "run.completed" || type === "run.failed" || type === "run.cancelled";
}

/** No subagent of a run goes on when the run ends or waits for the user. */
export function stopsRunHelpers(event: Pick<ThreadEvent, "type">): boolean {
  return (
    isRunTerminalEvent(event) ||
    event.type === "run.waiting_input" ||
    event.type === "computer.takeover.requested"
  );
}

/**
 * Running subagents of this one run become failed with the result "stopped"; those that have
 * already completed or failed keep their status and result.
 */
export function settleRunSubagents<Message extends LoadedMessage>(
  messages: Message[],
  runId?: string,
): Message[] {
  // Without this return an undefined id would equal the missing runId of other messages and stop
  // their subagents too.
  if (!runId) return messages;
  return mapChanged(messages, (message) => {
    if (message.runId !== runId) return message;
    const blocks = mapChanged<MessageBlock>(message.blocks, (block) =>
      block.kind === "subagent" && block.status === "running"
        ? { ...block, status: "failed", result: "stopped" }
        : block,
    );
    return blocks === message.blocks ? message : { ...message, blocks };
  });
}

export function subagentBlockFromPayload(payload: EventPayload): MessageBlockOf<"subagent"> {
  // Just these two ends are taken over from the payload. Another value, or none, leaves the block
  // "running" below.
  const status = (["completed", "failed"] as const).find((end) => end === payload["status"]);
  const progress = optionalText(payload, "progress");
  const result = optionalText(payload, "result");
  const block = {
    kind: "subagent" as const,
    agentId: payloadText(payload, "agentId"),
    name: payloadText(payload, "name"),
    task: payloadText(payload, "task"),
    status: status ?? ("running" as const),
    ...(progress && { progress }),
    ...(result && { result }),
  };
  return preserveIdentitySource(payload, block, ["name"]);
}

/**
 * The mark comes on top of the limit: 400 characters become 300 and the "…".
 */
function shortError(error: string): string {
  return error.length > 300 ? `${error.slice(0, 300)}…` : error;
}

/** What a failed run shows of its error. */
export function runFailureError(event: ThreadEvent): string | null {
  const error = event.type === "run.failed" ? event.payload?.["error"] : undefined;
  if (typeof error !== "string" || error.trim() === "") return null;
  const chain = parseModelFallbackFailure(error.trim());
  if (!chain) return shortError(error.trim());
  // Each error in the chain has a limit of its own, so a long primary error can't crowd out the
  // reasons of the backups.
  return modelFallbackFailure(
    shortError(chain.primaryError),
    chain.backups.map((backup) => ({ ...backup, reason: shortError(backup.reason) })),
  );
}
