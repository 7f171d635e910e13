import { z } from "zod";
import { NodeCounter, NodeKey } from "./node-fields.ts";

/** Where a computer's files live. */
export const WorkspaceLocationSchema = z.discriminatedUnion("kind", [
  z.object({ kind: z.literal("local"), homeKey: NodeKey }),
  z.object({
    kind: z.literal("managed-node"),
    nodeId: NodeKey,
    computerId: NodeKey,
    spaceId: NodeKey,
    workspaceGeneration: NodeCounter,
    storageId: NodeKey,
  }),
]);
export type WorkspaceLocation = z.infer<typeof WorkspaceLocationSchema>;

/** What one computer occupies on one node. */
export const NodeResourceSchema = z.object({
  nodeId: NodeKey,
  computerId: NodeKey,
  spaceId: NodeKey,
  workspaceGeneration: NodeCounter,
  storageId: NodeKey,
  /** Counts the lives of the computer. */
  lifecycleEpoch: NodeCounter,
});
export type NodeResource = z.infer<typeof NodeResourceSchema>;
