import { oc } from "@orpc/contract";
import {
  IntegrationProviderConfigSchema,
  IntegrationSetupStateSchema,
} from "../tools/connections.ts";
import { Ok } from "./targets.ts";

export const integrationSetup = {
  get: oc.output(IntegrationSetupStateSchema),
  save: oc.input(IntegrationProviderConfigSchema).output(Ok),
};
