import { oc } from "@orpc/contract";
import { z } from "zod";
import { SearchQueryOutputSchema } from "../account/search.ts";

export const search = {
  query: oc.input(z.object({ q: z.string().max(200) })).output(SearchQueryOutputSchema),
};
