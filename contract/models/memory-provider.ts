import { z } from "zod";
import { MemoryScopeSchema } from "../bots/bot.ts";

/** The outside service that holds the memories of a space. */
export const SpaceMemoryConfigSchema = z.object({
  provider: z.string(),
  settings: z.record(z.string(), z.string()),
  defaultMemoryScope: MemoryScopeSchema,
  updatedAt: z.string(),
});
export type SpaceMemoryConfig = z.infer<typeof SpaceMemoryConfigSchema>;
