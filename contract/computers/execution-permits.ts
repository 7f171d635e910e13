import { z } from "zod";
import { HexDigest, NodeCounter } from "./node-fields.ts";
import { NodeResourceSchema } from "./node-resource.ts";

/** Without one, a node does no work for a computer. Times are in milliseconds since 1970. */
export const ExecutionPermitSchema = z.strictObject({
  ...NodeResourceSchema.shape,
  sequence: NodeCounter,
  issuedAt: z.int().min(1),
  expiresAt: z.int().min(1),
  entitlementRevision: NodeCounter,
  executionFence: NodeCounter,
  executionId: z.string().regex(/^[a-zA-Z0-9_:-]{1,200}$/),
});
export type ExecutionPermit = z.infer<typeof ExecutionPermitSchema>;

export const SignedExecutionPermitSchema = z.strictObject({
  permit: ExecutionPermitSchema,
  /** The server's, over the permit. */
  signature: HexDigest,
});
export type SignedExecutionPermit = z.infer<typeof SignedExecutionPermitSchema>;
