import { z } from "zod";
import { HexDigest, NodeCounter, NodeKey } from "./node-fields.ts";
import type { NodeOperation } from "./node-operations.ts";
import { NodeResourceSchema } from "./node-resource.ts";

/** Which lease of a screen's control is meant, without the lease itself. */
export const ScreenControlIdentitySchema = z.strictObject({
  ...NodeResourceSchema.shape,
  runtimeInstanceId: NodeKey,
  leaseFingerprint: HexDigest,
  fence: NodeCounter,
});
export type ScreenControlIdentity = z.infer<typeof ScreenControlIdentitySchema>;

/** What became of taking the control of a screen from a user. */
export const ControlRevocationProofSchema = z.strictObject({
  ...ScreenControlIdentitySchema.shape,
  proofVersion: z.literal(1),
  state: z.enum(["revoked", "still-current", "superseded", "unresolved"]),
  attemptSettled: z.boolean(),
  revocationSafe: z.boolean().optional(),
});
export type ControlRevocationProof = z.infer<typeof ControlRevocationProofSchema>;

const ControlRevocation = NodeResourceSchema.extend({
  kind: z.literal("runtime"),
  request: z.object({
    action: z.literal("screen-mode"),
    method: z.literal("POST"),
    query: z.undefined().optional(),
    cancelRunWork: z.literal(false).optional(),
    body: z.strictObject({
      interactive: z.literal(false),
      revokeControl: z.literal(true),
      revocationVersion: z.literal(1),
      controlToken: z.string().regex(/^[A-Za-z0-9_-]{1,128}$/),
    }),
  }),
  execution: z.object({ id: z.string(), fence: NodeCounter, runtimeInstanceId: NodeKey }),
}).refine(({ request, execution }) => execution.id === request.body.controlToken);

/** Whether the operation does nothing but take the control of a screen from a user. */
export function isControlRevocation(operation: NodeOperation): boolean {
  return ControlRevocation.safeParse(operation).success;
}
