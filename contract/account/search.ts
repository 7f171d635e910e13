import { z } from "zod";
import { Id } from "../primitives.ts";

export const SearchHitKindSchema = z.enum(["conversation", "message", "file", "link", "routine"]);
export type SearchHitKind = z.infer<typeof SearchHitKindSchema>;

export const SearchHitSchema = z
  .object({
    kind: SearchHitKindSchema,
    /** The bot or the group in whose thread the hit lies. */
    botId: Id.optional(),
    botName: z.string().optional(),
    groupId: Id.optional(),
    groupName: z.string().optional(),
    title: z.string(),
    /** The text around the match. */
    snippet: z.string(),
    messageId: Id.optional(),
    /** The message's place in its thread. */
    seq: z.int().min(0).optional(),
    artifactId: Id.optional(),
    routineId: Id.optional(),
    url: z.string().optional(),
  })
  .refine((hit) => Boolean(hit.botId) !== Boolean(hit.groupId), {
    path: ["botId"],
    error: "Provide exactly one of botId or groupId",
  });
export type SearchHit = z.infer<typeof SearchHitSchema>;

export const SearchQueryOutputSchema = z.object({ hits: z.array(SearchHitSchema).max(25) });
export type SearchQueryOutput = z.infer<typeof SearchQueryOutputSchema>;
