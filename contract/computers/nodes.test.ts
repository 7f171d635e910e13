/*
 * Pins down what the contract for compute nodes accepts, refuses and fills in. Sample objects at
 * the top are spread into each case with one field changed, so a failing case points at that
 * field. Refusals go through `safeParse`, which reports `success` instead of throwing, while
 * `parse` is used where the value returned matters too.
 */
import { expect, test } from "vitest";
import { isControlRevocation } from "./control-revocation.ts";
import { WorkspaceDeletionManifestSchema } from "./deletion-manifest.ts";
import { hasNodeDisk, nextDiskGuard, sellableStorageMib } from "./node-disk.ts";
import { NodeOperationSchema } from "./node-operations.ts";
import { ManagedRuntimeStatusSchema } from "./node-runtime.ts";
import { ComputeNodeSchema, NodeEnrollmentInputSchema } from "./nodes.ts";

/**
 * Shared by the operations and by the deletion manifest, so a key added here reaches both.
 */
const resource = {
  nodeId: "node",
  computerId: "computer",
  spaceId: "space",
  workspaceGeneration: 1,
  storageId: "storage",
  lifecycleEpoch: 0,
};
const operation = { ...resource, operationId: "operation" };

// Dots within a name and a doubled slash inside the path pass. A leading slash, a `.` or `..`
// segment, a backslash, a tab and an empty path don't. The pair of 1024 and 1025 characters fixes
// the length limit from both sides.
test.each([
  ["notes/.profile", true],
  ["notes//a..b", true],
  ["a".repeat(1024), true],
  ["a".repeat(1025), false],
  ["", false],
  ["/etc/passwd", false],
  ["notes/../../etc", false],
  ["./notes", false],
  ["notes\\..\\etc", false],
  ["notes\tb", false],
])("workspace path %j", (path, valid) => {
  expect(NodeOperationSchema.safeParse({ ...operation, kind: "read", path }).success).toBe(valid);
});

test("a node takes no operation with more in it than it knows", () => {
  const stop = { ...operation, kind: "stop" };
  expect(NodeOperationSchema.parse(stop)).toEqual(stop);
  // An unknown key must make the parse fail; if it were only dropped, the node would run a `stop`
  // without knowing that `force` was asked for.
  expect(NodeOperationSchema.safeParse({ ...stop, force: true }).success).toBe(false);
});

/**
 * `controlToken` equals the `id` of `execution` below. The case with the id "another" breaks just
 * that match and must no longer count as a revocation.
 */
const body = {
  interactive: false,
  revokeControl: true,
  revocationVersion: 1,
  controlToken: "token",
};
const request = { action: "screen-mode", method: "POST", body };
const execution = { id: "token", fence: 0, runtimeInstanceId: "runtime" };

// The first row is the plain revocation. An explicit `cancelRunWork: false` counts like an absent
// one; each later row spoils one thing and expects false.
test.each([
  [{ request, execution }, true],
  [{ request: { ...request, cancelRunWork: false }, execution }, true],
  [{ request: { ...request, cancelRunWork: true }, execution }, false],
  [{ request: { ...request, query: "a=1" }, execution }, false],
  [{ request: { ...request, method: "DELETE" }, execution }, false],
  [{ request: { ...request, body: { ...body, interactive: true } }, execution }, false],
  [{ request: { ...request, body: { ...body, holder: "user" } }, execution }, false],
  [{ request, execution: { ...execution, id: "another" } }, false],
  [{ request }, false],
])("revocation of control %#", (fields, revokes) => {
  // `parse` throws on an invalid operation, so every row must be valid in itself. A false below
  // thus comes from `isControlRevocation`, not from the schema.
  const parsed = NodeOperationSchema.parse({ ...operation, kind: "runtime", ...fields });
  expect(isControlRevocation(parsed)).toBe(revokes);
});

// `running` and `phase` must agree: true goes with "running" but not with "starting", and false
// goes with "unknown" but not with "running".
test.each([
  [true, "running", true],
  [true, "starting", false],
  [false, "running", false],
  [false, "unknown", true],
])("running %s in phase %s", (running, phase, valid) => {
  expect(ManagedRuntimeStatusSchema.safeParse({ running, phase }).success).toBe(valid);
});

// The guard turns on below 2048 MiB for the small disk and below 3000 for the large one. Once on,
// the large disk needs 5000 to turn it off, so between 3000 and 4999 it keeps its state and
// doesn't flicker.
test.each([
  { isOn: false, total: 10_000, available: 2047, next: true },
  { isOn: false, total: 10_000, available: 2048, next: false },
  { isOn: false, total: 100_000, available: 2999, next: true },
  { isOn: false, total: 100_000, available: 3000, next: false },
  { isOn: true, total: 100_000, available: 4999, next: true },
  { isOn: true, total: 100_000, available: 5000, next: false },
])("disk guard $isOn with $available of $total MiB", ({ isOn, total, available, next }) => {
  expect(nextDiskGuard(isOn, { diskTotalMib: total, diskAvailableMib: available })).toBe(next);
});

test("the disk of a node", () => {
  expect(hasNodeDisk({ diskTotalMib: 10, diskAvailableMib: 10 })).toBe(true);
  expect(hasNodeDisk({ diskTotalMib: 10, diskAvailableMib: 11 })).toBe(false);
  expect(hasNodeDisk({ diskTotalMib: null })).toBe(false);
  // 150 percent of 1001 is 1501.5, and the half MiB is dropped.
  expect(sellableStorageMib(1001, 150)).toBe(1501);
});

test("enrolling a machine", () => {
  const input = {
    name: " Node ",
    address: "node.example",
    hostKey: `SHA256:${"a".repeat(43)}`,
    credential: { kind: "password", value: "p" },
  };
  // The name comes back trimmed, and the absent port and username get their defaults.
  const parsed = { ...input, name: "Node", port: 22, username: "root" };
  expect(NodeEnrollmentInputSchema.parse(input)).toEqual(parsed);
  // One character short of the 43 that a fingerprint needs, and a username that starts with a
  // hyphen where a lowercase letter or an underscore must stand.
  for (const wrong of [{ hostKey: `SHA256:${"a".repeat(42)}` }, { username: "-oProxyCommand=x" }]) {
    expect(NodeEnrollmentInputSchema.safeParse({ ...input, ...wrong }).success).toBe(false);
  }
});

test("a node of an older protocol has told nothing of its disk", () => {
  const sizes = { cpuMillis: 1, memoryMib: 1, storageMib: 1 };
  const reserved = { reservedCpuMillis: 0, reservedMemoryMib: 0, reservedStorageMib: 0 };
  const node = { id: "n", name: "N", address: "a", state: "ready", heartbeatAt: null };
  const enrolled = { isolationVerified: true, bootstrapStep: "done", bootstrapError: null };
  // None of the fields expected here is in the input, so each value comes from a default of the
  // schema.
  expect(
    ComputeNodeSchema.parse({ ...node, ...sizes, ...reserved, ...enrolled, protocol: 1 }),
  ).toMatchObject({
    diskTotalMib: null,
    diskAvailableMib: null,
    memoryAvailableMib: null,
    swapFreeMib: null,
    diskPressure: "normal",
    storageOversellPercent: 100,
  });
});

test("the deletion manifest names the operation for each node", () => {
  const manifest = {
    version: 1,
    spaceId: "s",
    userId: "u",
    workspaceGeneration: 0,
    nodes: [{ ...resource, operationId: "4f4a5c0e-5f0b-4a3e-9d53-0d6f3f1f8a11" }],
    botIds: [],
    artifacts: [{ id: "a", storageKey: "k" }],
    connections: [],
  };
  expect(WorkspaceDeletionManifestSchema.parse(manifest)).toEqual(manifest);
  // In turn: an `operationId` that isn't a UUID, an unknown version, and a key that the manifest
  // doesn't have.
  for (const wrong of [{ nodes: [operation] }, { version: 2 }, { bots: [] }]) {
    expect(WorkspaceDeletionManifestSchema.safeParse({ ...manifest, ...wrong }).success).toBe(
      false,
    );
  }
});
