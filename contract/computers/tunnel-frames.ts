import { z } from "zod";
import { SealedScreenControlSchema } from "./screen-control.ts";

const target = {
  id: z.uuid(),
  routeId: z.uuid(),
  /** A path alone: "//" would begin another host, a line break another header. */
  path: z
    .string()
    .max(4096)
    .regex(/^\/(?!\/)[^\r\n\\]*$/),
};

/** What the server and a node say through the node's tunnel; `id` names the request or stream. */
export const NodeTunnelFrameSchema = z.discriminatedUnion("kind", [
  z.object({ kind: z.literal("http"), ...target }),
  z.object({
    kind: z.literal("http-result"),
    id: z.uuid(),
    status: z.int().min(100).max(599),
    contentType: z.string().max(200),
    body: z.string().max(5_600_000),
    screenDirect: z.literal(1).optional(),
  }),
  z.object({ kind: z.literal("open"), ...target }),
  z.object({ kind: z.literal("opened"), id: z.uuid() }),
  z.object({
    kind: z.literal("data"),
    id: z.uuid(),
    body: z.string().max(350_000),
    binary: z.boolean(),
  }),
  z.object({ kind: z.literal("close"), id: z.uuid() }),
  z.object({ kind: z.literal("control"), id: z.uuid(), ...SealedScreenControlSchema.shape }),
]);
export type NodeTunnelFrame = z.infer<typeof NodeTunnelFrameSchema>;
