import { z } from "zod";

/** One tool call, as progress lines show it. */
export const ToolCallRef = z.object({
  name: z.string().max(200),
  /** Those of a tool that runs several actions of an app. */
  actions: z.array(z.string().max(200)).max(5).optional(),
  detail: z.string().max(200).optional(),
});
export type ToolCallRef = z.infer<typeof ToolCallRef>;

/** What is kept of it in steps, pending tools and approval requests. */
export const StoredToolCallRef = ToolCallRef.omit({ detail: true });
export type StoredToolCallRef = z.infer<typeof StoredToolCallRef>;
