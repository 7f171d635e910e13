import { oc } from "@orpc/contract";
import { z } from "zod";
import { PluginMarketplaceCatalogSchema } from "../tools/plugins.ts";

export const marketplace = {
  catalog: oc
    .input(z.object({ query: z.string().trim().max(200).default("") }))
    .output(PluginMarketplaceCatalogSchema),
};
