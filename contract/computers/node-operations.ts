/*
 * Defines what a compute node can be asked to do and the shapes of its results and streamed
 * output. Each operation carries the full identity of the computer's resource and an id of its
 * own, and `kind` selects the rest of the fields. Results and output pieces repeat the operation
 * id, which ties them to their request.
 */
import { z } from "zod";
import { SignedExecutionPermitSchema } from "./execution-permits.ts";
import { NodeCounter, NodeKey } from "./node-fields.ts";
import { NODE_OUTPUT_CHUNK_CHARS, NODE_OUTPUT_MAX_OFFSET } from "./node-limits.ts";
import { NodeResourceSchema } from "./node-resource.ts";
import { NodeRuntimeRequestSchema } from "./node-runtime.ts";

/**
 * Limits one read or write to 1 MiB. Written data arrives as base64, four characters for every
 * three bytes begun, so its text may reach ceil(1,048,576 / 3) × 4 = 1,398,104 characters. Larger
 * files need several pieces, placed by `offset`.
 */
const MAX_FILE_PIECE_BYTES = 1_048_576;

/** Leads to a file of the workspace and never out of it. */
const WorkspacePath = z
  .string()
  .min(1)
  .max(1024)
  .refine(isWorkspacePath, "A relative workspace path is required");

function isWorkspacePath(path: string): boolean {
  const segments = path.split("/");
  // Whole segments are compared: "a/../b" is refused, while "a..b/c" passes.
  if (path.startsWith("/") || segments.includes("..") || segments.includes(".")) return false;
  // Refuses control characters below the space, and backslashes, which the split on "/" would not
  // see as separators.
  return Array.from(path).every((character) => character >= " " && character !== "\\");
}

/**
 * Thousandths of a CPU: 100 is a tenth of one and 32,000 is 32.
 */
const CpuMillis = z.int().min(100).max(32_000);
const MemoryMib = z.int().min(256).max(65_536);

/**
 * Keeps `kind` as a literal type, which the union needs to tell its members apart. The objects are
 * strict, so a field that belongs to another kind makes the operation fail instead of being
 * dropped.
 */
function operation<Kind extends string, Shape extends z.ZodRawShape>(kind: Kind, shape: Shape) {
  return z.strictObject({
    ...NodeResourceSchema.shape,
    operationId: NodeKey,
    kind: z.literal(kind),
    ...shape,
  });
}

/**
 * `start` and `exec` can't be parsed without a signed permit. For `runtime` it is optional,
 * because the schema doesn't tie it to the requested action.
 */
export const NodeOperationSchema = z.discriminatedUnion("kind", [
  operation("provision", {
    memoryMib: MemoryMib,
    cpuMillis: CpuMillis,
    storageMib: z.int().min(256).max(1_048_576),
    maxCpuMillis: CpuMillis.optional(),
    maxMemoryMib: MemoryMib.optional(),
  }),
  operation("start", { permit: SignedExecutionPermitSchema }),
  operation("stop", {}),
  operation("destroy", {}),
  operation("status", {}),
  operation("exec", {
    permit: SignedExecutionPermitSchema,
    command: z.string().min(1).max(65_536),
    timeoutMs: z.int().min(1).max(60_000),
  }),
  operation("read", {
    path: WorkspacePath,
    offset: NodeCounter.optional(),
    length: z.int().min(1).max(MAX_FILE_PIECE_BYTES).optional(),
  }),
  operation("list", { path: WorkspacePath.optional() }),
  operation("write", {
    path: WorkspacePath,
    base64: z.string().max(Math.ceil(MAX_FILE_PIECE_BYTES / 3) * 4),
    offset: NodeCounter.optional(),
    truncate: z.boolean().optional(),
  }),
  operation("remove", { path: WorkspacePath }),
  operation("runtime", {
    request: NodeRuntimeRequestSchema,
    permit: SignedExecutionPermitSchema.optional(),
    execution: z
      .object({ id: z.string().max(200), fence: NodeCounter, runtimeInstanceId: NodeKey })
      .optional(),
  }),
]);
export type NodeOperation = z.infer<typeof NodeOperationSchema>;

/**
 * `value` and `error` are optional whatever the status, so read `status` first. An error text over
 * 1000 characters makes the whole result invalid, so it must be shortened before sending.
 */
export const NodeOperationResultSchema = z.object({
  operationId: NodeKey,
  status: z.enum(["succeeded", "failed", "unknown"]),
  value: z.json().optional(),
  error: z.string().max(1000).optional(),
});
export type NodeOperationResult = z.infer<typeof NodeOperationResultSchema>;

/** A piece of what an operation writes while it runs. */
export const NodeOperationOutputSchema = z.strictObject({
  connectionId: z.uuid(),
  operationId: NodeKey,
  offset: NodeCounter.max(NODE_OUTPUT_MAX_OFFSET),
  data: z.string().min(1).max(NODE_OUTPUT_CHUNK_CHARS),
});
export type NodeOperationOutput = z.infer<typeof NodeOperationOutputSchema>;
