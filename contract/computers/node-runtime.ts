/*
 * Describes a computer's runtime as its node sees it: its present state, the requests passed on to
 * it and the events it goes through. The instance id appears in both states and events, so a
 * reader can tell one runtime from its successor.
 */
import { z } from "zod";
import { UtcDateTime } from "../checks.ts";
import { NodeCounter, NodeKey } from "./node-fields.ts";
import { NodeResourceSchema } from "./node-resource.ts";

/**
 * The flag and the phase must agree: `running: true` with "starting" is refused, and so is
 * `running: false` with "running". Change both together.
 */
export const ManagedRuntimeStatusSchema = z
  .object({
    running: z.boolean(),
    phase: z.enum(["absent", "starting", "running", "stopped", "unknown"]),
    runtimeInstanceId: NodeKey.optional(),
  })
  .refine(({ running, phase }) => running === (phase === "running"), "Inconsistent runtime phase");
export type ManagedRuntimeStatus = z.infer<typeof ManagedRuntimeStatusSchema>;

/** What the node passes on to the computer's runtime. */
export const NodeRuntimeRequestSchema = z.strictObject({
  action: z.enum([
    "provision",
    "status",
    "exec",
    "browser",
    "screen-mode",
    "terminal",
    "input",
    "observe",
    "actions",
    "files",
    "release-screen",
    "stop",
    "destroy",
  ]),
  method: z.enum(["GET", "POST", "DELETE"]),
  screenId: NodeKey.optional(),
  screenLeaseId: z.string().max(200).optional(),
  cancelRunWork: z.boolean().optional(),
  query: z.string().max(4096).optional(),
  body: z.record(z.string(), z.json()).optional(),
});
export type NodeRuntimeRequest = z.infer<typeof NodeRuntimeRequestSchema>;

/**
 * The resource's fields are spread in flat, and unknown fields are refused. `occurredAt` must end
 * in "Z", so a time with an offset such as "+02:00" fails.
 */
export const NodeRuntimeEventSchema = z.strictObject({
  ...NodeResourceSchema.shape,
  eventSeq: NodeCounter,
  runtimeInstanceId: NodeKey,
  kind: z.enum(["starting", "ready", "stopped", "purged"]),
  occurredAt: UtcDateTime,
});
export type NodeRuntimeEvent = z.infer<typeof NodeRuntimeEventSchema>;
