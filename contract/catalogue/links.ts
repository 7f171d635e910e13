import { oc } from "@orpc/contract";
import { z } from "zod";

export const links = {
  favicon: oc
    .input(z.object({ origin: z.string().max(267) }))
    .output(z.object({ icon: z.string().nullable(), retry: z.boolean().optional() })),
};
