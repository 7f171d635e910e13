import { oc } from "@orpc/contract";
import { z } from "zod";
import { RunsListOutputSchema } from "../messages/runs.ts";

export const runs = {
  list: oc.input(z.object({ filter: z.enum(["active", "recent"]) })).output(RunsListOutputSchema),
};
