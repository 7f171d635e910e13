/*
 * Checks the arithmetic of time-outs, budgets, leases, deadlines and response sizes, mostly with
 * clock values passed in as arguments so that the results are exact.
 */
import { expect, test } from "vitest";
import type { NodeOperation } from "#contract/computers/node-operations.ts";
import { sandboxCommandTimeoutMs } from "./command-timeout.ts";
import {
  nodeOperationBudget,
  nodeOperationDeadline,
  nodeOperationLeaseMs,
  NodeOperationNotStartedError,
  nodeRuntimeResponseLimit,
  remainingOperationMs,
} from "./node-operations.ts";

const resource = {
  operationId: "a",
  nodeId: "a",
  computerId: "a",
  spaceId: "a",
  workspaceGeneration: 1,
  storageId: "a",
  lifecycleEpoch: 1,
};
const status: NodeOperation = { ...resource, kind: "status" };
const command = (timeoutMs: number): NodeOperation => ({
  ...resource,
  kind: "runtime",
  request: { action: "exec", method: "POST", body: { timeoutMs } },
});

test("a deployment's time-out counts only when it is valid", () => {
  // The first six are missing, zero, negative, fractional or one above the maximum, and give the
  // default. The maximum itself is still valid.
  const settings = [undefined, "", "0", "-5", "1.5", "3600001", "3600000"];
  expect(
    settings.map((value) => sandboxCommandTimeoutMs({ SANDBOX_COMMAND_TIMEOUT_MS: value })),
  ).toEqual([...Array.from({ length: 6 }, () => 300_000), 3_600_000]);
});

// A command of 120,000 ms gets 15,000 more for the call, then 10,000 for the budget or 25,000 for
// the lease. One of 1000 stays under the 65,000 floor, and an invalid -1 counts as the longest
// command.
test.for([
  [status, 75_000, 90_000],
  [command(1000), 75_000, 90_000],
  [command(120_000), 145_000, 160_000],
  [command(-1), 3_625_000, 3_640_000],
] as const)("operation %# has its budget and its lease", ([operation, budget, lease]) => {
  expect(nodeOperationBudget(operation, 0, 0).remainingMs).toBe(budget);
  expect(nodeOperationLeaseMs(operation)).toBe(lease);
});

/**
 * The operation arrived at 0 and the clock now reads 3000.
 */
const deadline = (budget: unknown) => nodeOperationDeadline(status, budget, 0, 3000);

test("a node takes the time on the way off a budget, and refuses one that is too large", () => {
  expect(deadline(undefined)).toBe(65_000);
  expect(deadline({ version: 1, remainingMs: 40_000 })).toBe(40_000);
  // 72,000 of the budget is left, but the call limit of 65,000 is smaller: 3000 + 65,000.
  expect(deadline({ version: 1, remainingMs: 75_000 })).toBe(68_000);
  // The wait for a status operation is 75,000, so the first budget is over by one millisecond.
  for (const budget of [{ version: 1, remainingMs: 75_001 }, { version: 2, remainingMs: 1 }, 7]) {
    expect(() => deadline(budget)).toThrow("Invalid node operation budget");
  }
  expect(() => remainingOperationMs(Date.now())).toThrow(NodeOperationNotStartedError);
});

// 30,000,000 bytes become 40,000,000 in Base64, plus 1024. The small and the unreadable size get
// the minimum, the largest the cap.
test.for([
  ["maxBytes=1000", 16_777_216],
  ["maxBytes=30000000", 40_001_024],
  ["maxBytes=90000000", 67_108_864],
  ["maxBytes=many", 16_777_216],
] as const)("a file with %s may come in %i bytes", ([query, limit]) => {
  expect(nodeRuntimeResponseLimit({ action: "files", method: "GET", query })).toBe(limit);
});
