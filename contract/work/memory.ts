import { z } from "zod";
import { Id, MemoryScope } from "../primitives.ts";

export const MemoryDocumentSchema = z.object({
  id: Id,
  scope: MemoryScope,
  botId: Id.nullable(),
  path: z.string(),
  /** Markdown. */
  content: z.string(),
  /** An edit names the revision that it is based on. */
  revision: z.int(),
  updatedAt: z.string(),
});
export type MemoryDocument = z.infer<typeof MemoryDocumentSchema>;

export const MEMORY_INDEX_PATH = "MEMORY.md";

export function isDeletableMemoryDocument(path: string): boolean {
  return path !== MEMORY_INDEX_PATH;
}
