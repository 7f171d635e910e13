import { oc } from "@orpc/contract";
import { ExportManifestSchema } from "../account/export-manifest.ts";
import { BotTargetInput } from "./targets.ts";

export const botExport = {
  bot: oc.input(BotTargetInput).output(ExportManifestSchema),
};
