import { oc } from "@orpc/contract";
import { z } from "zod";
import { MemoryScopeSchema } from "../bots/bot.ts";
import { SpaceMemoryConfigSchema } from "../models/memory-provider.ts";
import { Id, MemoryScope } from "../primitives.ts";
import { MemoryDocumentSchema } from "../work/memory.ts";
import { Ok } from "./targets.ts";

const UpdateInput = z.object({
  documentId: Id,
  content: z.string(),
  expectedRevision: z.int().min(1).optional(),
});

const ConnectProviderInput = z.object({
  provider: z.string().min(1),
  settings: z.record(z.string(), z.string()),
  credentials: z.record(z.string(), z.string()),
  defaultMemoryScope: MemoryScopeSchema.default("isolated"),
});

/** The bots' memory documents, and the outside provider that may hold a space's memory. */
export const memory = {
  list: oc
    .input(z.object({ botId: Id.optional(), scope: MemoryScope.optional() }))
    .output(z.array(MemoryDocumentSchema)),
  update: oc.input(UpdateInput).output(MemoryDocumentSchema),
  remove: oc.input(z.object({ documentId: Id })).output(Ok),
  exportMarkdown: oc.input(z.object({ botId: Id.optional() })).output(z.string()),
  providerConfig: oc.output(SpaceMemoryConfigSchema.nullable()),
  connectProvider: oc.input(ConnectProviderInput).output(SpaceMemoryConfigSchema),
  setDefaultScope: oc
    .input(z.object({ defaultMemoryScope: MemoryScopeSchema }))
    .output(SpaceMemoryConfigSchema),
  disconnectProvider: oc.output(Ok),
};
