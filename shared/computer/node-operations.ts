/*
 * Derives from an operation how long each side may spend on it. The call time is the base, and the
 * wait and the lease add their margins to it. What is left of the wait travels as a duration,
 * which the receiver checks and turns into a deadline on its own clock; `remainingOperationMs`
 * then reads the time left from that deadline or throws.
 */
import {
  NODE_OPERATION_LEASE_MS,
  NODE_OUTPUT_MAX_OFFSET,
} from "#contract/computers/node-limits.ts";
import type { NodeOperation } from "#contract/computers/node-operations.ts";
import type { NodeRuntimeRequest } from "#contract/computers/node-runtime.ts";
import { asRecord } from "../net/as-record.ts";
import {
  boundedSandboxCommandTimeoutMs,
  MAX_SANDBOX_COMMAND_TIMEOUT_MS,
} from "./command-timeout.ts";

/* The times that a server and the nodes which run its computers agree on. */

export const NODE_CALL_TIMEOUT_MS = 65_000;
export const SCREEN_OPERATION_TIMEOUT_MS = 55_000;
export const SCREEN_CLEANUP_TIMEOUT_MS = 5000;
/** For all attempts to get a screen's address together. */
export const SCREEN_URL_TIMEOUT_MS = 85_000;
export const DEFAULT_SANDBOX_IDLE_MS = 600_000;
export const IDLE_DESKTOP_PERMIT_MS = 720_000;
export const NODE_RUNTIME_RESPONSE_MAX_BYTES = 16_777_216;

/** The time that the node may still use. It is no deadline, since the two clocks may differ. */
export interface NodeOperationBudget {
  version: 1;
  remainingMs: number;
}

export class NodeOperationNotStartedError extends Error {
  constructor() {
    super("Node operation budget expired before execution");
  }
}

/**
 * Only a runtime "exec" can take longer than the usual call time. A command of 120,000 ms gives
 * 135,000; one of 10,000 stays at 65,000.
 */
export function nodeOperationCallMs(operation: NodeOperation): number {
  if (operation.kind !== "runtime" || operation.request.action !== "exec") {
    return NODE_CALL_TIMEOUT_MS;
  }
  const requested = operation.request.body?.["timeoutMs"];
  // A missing or invalid time-out counts as the longest permitted one. Passing this fallback also
  // keeps the deployment's own setting out of the result, so it depends on the operation alone.
  const command = boundedSandboxCommandTimeoutMs(
    typeof requested === "number" ? requested : undefined,
    MAX_SANDBOX_COMMAND_TIMEOUT_MS,
  );
  return Math.max(NODE_CALL_TIMEOUT_MS, command + 15_000);
}

export const nodeOperationWaitMs = (operation: NodeOperation): number =>
  nodeOperationCallMs(operation) + 10_000;

/**
 * Adds 15,000 ms more than the wait does, so the lease outlasts the wait.
 */
export const nodeOperationLeaseMs = (operation: NodeOperation): number =>
  Math.max(NODE_OPERATION_LEASE_MS, nodeOperationCallMs(operation) + 25_000);

export function nodeOperationBudget(
  operation: NodeOperation,
  startedAt: number,
  now = Date.now(),
): NodeOperationBudget {
  // A clock that was set back would give a negative value and a budget above the wait, which
  // `nodeOperationDeadline` refuses.
  const elapsed = Math.max(0, now - startedAt);
  return { version: 1, remainingMs: Math.max(0, nodeOperationWaitMs(operation) - elapsed) };
}

/** When the node must give up. `budget` is what came with the operation, unchecked. */
export function nodeOperationDeadline(
  operation: NodeOperation,
  budget: unknown,
  receivedAt: number,
  now = Date.now(),
): number {
  const callMs = nodeOperationCallMs(operation);
  if (budget === undefined) return receivedAt + callMs;
  const { version, remainingMs } = asRecord(budget);
  const isCount = typeof remainingMs === "number" && Number.isSafeInteger(remainingMs);
  // The upper bound is the same wait that `nodeOperationBudget` starts from. If the two sides
  // computed it with different margins, a fresh budget could be refused.
  if (
    version !== 1 ||
    !isCount ||
    remainingMs < 0 ||
    remainingMs > nodeOperationWaitMs(operation)
  ) {
    throw new Error("Invalid node operation budget");
  }
  // Both times come from the receiver's clock, so this takes off only the time since arrival.
  const budgetLeft = remainingMs - Math.max(0, now - receivedAt);
  // Ends 5000 ms before the lease, which is counted from arrival.
  const leaseLeft = receivedAt + nodeOperationLeaseMs(operation) - now - 5000;
  // The tightest limit wins. For a status operation with 75,000 left, received at 0 and handled at
  // 3000, that is the call time, so the deadline is 68,000. Used-up time gives `now`, not a moment
  // in the past.
  return now + Math.max(0, Math.min(budgetLeft, callMs, leaseLeft));
}

/**
 * Exactly zero counts as expired, so a returned value is always positive.
 */
export function remainingOperationMs(deadline: number): number {
  const left = deadline - Date.now();
  if (left <= 0) throw new NodeOperationNotStartedError();
  return left;
}

/** A file comes as Base64, with a few fields around it. */
export function nodeRuntimeResponseLimit({ action, query }: NodeRuntimeRequest): number {
  // A missing parameter becomes 0 and one that isn't a number NaN; both end at the minimum below.
  const maxBytes = action === "files" ? Number(new URLSearchParams(query).get("maxBytes")) : 0;
  // Base64 turns every three bytes, the last group filled up, into four characters.
  const needed = Number.isSafeInteger(maxBytes) ? Math.ceil(maxBytes / 3) * 4 + 1024 : 0;
  return Math.min(Math.max(needed, NODE_RUNTIME_RESPONSE_MAX_BYTES), NODE_OUTPUT_MAX_OFFSET);
}
