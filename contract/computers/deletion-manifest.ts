import { z } from "zod";
import { NodeResourceSchema } from "./node-resource.ts";

/** Everything that goes when a user's workspace in a space is deleted. */
export const WorkspaceDeletionManifestSchema = z.strictObject({
  version: z.literal(1),
  spaceId: z.string(),
  userId: z.string(),
  workspaceGeneration: z.int().min(0),
  /** Each with the operation that removes it from its node. */
  nodes: z.array(NodeResourceSchema.extend({ operationId: z.uuid() })),
  botIds: z.array(z.string()),
  artifacts: z.array(z.object({ id: z.string(), storageKey: z.string() })),
  connections: z.array(
    z.object({
      id: z.string(),
      connectorId: z.string(),
      provider: z.string(),
      accountId: z.string().nullable(),
    }),
  ),
});
export type WorkspaceDeletionManifest = z.infer<typeof WorkspaceDeletionManifestSchema>;
