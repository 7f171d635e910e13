import { z } from "zod";
import { UtcDateTime } from "../checks.ts";
import { MAX_NODE_DISK_MIB } from "./node-disk.ts";
import { NodeCounter, NodeKey, StorageOversellPercent } from "./node-fields.ts";

/** A machine that runs the computers of bots, as its operator sees it. */
export const ComputeNodeSchema = z.object({
  id: NodeKey,
  name: z.string(),
  address: z.string(),
  state: z.enum(["enrolling", "ready", "suspect", "offline", "draining", "quarantined"]),
  heartbeatAt: UtcDateTime.nullable(),
  cpuMillis: NodeCounter,
  memoryMib: NodeCounter,
  storageMib: NodeCounter,
  reservedCpuMillis: NodeCounter,
  reservedMemoryMib: NodeCounter,
  reservedStorageMib: NodeCounter,
  /** Below zero when more is promised than there is. */
  memoryAvailableMib: z.int().nullable().default(null),
  swapFreeMib: NodeCounter.nullable().default(null),
  diskTotalMib: z.int().min(1).max(MAX_NODE_DISK_MIB).nullable().default(null),
  diskAvailableMib: z.int().min(0).max(MAX_NODE_DISK_MIB).nullable().default(null),
  diskPressure: z.enum(["normal", "hold", "evacuate"]).default("normal"),
  storageOversellPercent: StorageOversellPercent.default(100),
  protocol: NodeCounter,
  isolationVerified: z.boolean(),
  /** How far its enrolment got, and why it stopped there. */
  bootstrapStep: z.string(),
  bootstrapError: z.string().nullable(),
});
export type ComputeNode = z.infer<typeof ComputeNodeSchema>;

/** How the server reaches a machine over SSH, to make a node of it. */
export const NodeEnrollmentInputSchema = z.strictObject({
  name: z.string().trim().min(1).max(80),
  address: z
    .string()
    .trim()
    .min(1)
    .max(253)
    .regex(/^[A-Za-z0-9.:_-]+$/),
  port: z.int().min(1).max(65_535).default(22),
  username: z
    .string()
    .regex(/^[a-z_][a-z0-9_-]{0,31}$/)
    .default("root"),
  /** The fingerprint that the machine must show. */
  hostKey: z.string().regex(/^SHA256:[A-Za-z0-9+/]{43}=?$/),
  credential: z.discriminatedUnion("kind", [
    z.object({ kind: z.literal("private-key"), value: z.string().min(20).max(32_768) }),
    z.object({ kind: z.literal("password"), value: z.string().min(1).max(1024) }),
  ]),
});
export type NodeEnrollmentInput = z.infer<typeof NodeEnrollmentInputSchema>;
