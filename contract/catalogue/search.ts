import { oc } from "@orpc/contract";
import { z } from "zod";
import { SearchQueryOutputSchema } from "../account/search.ts";
import { SEARCH_TEXT_MAX_LENGTH } from "../text-limits.ts";

export const search = {
  query: oc
    .input(z.object({ q: z.string().max(SEARCH_TEXT_MAX_LENGTH) }))
    .output(SearchQueryOutputSchema),
};
