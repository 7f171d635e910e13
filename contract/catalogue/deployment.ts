import { oc } from "@orpc/contract";
import { z } from "zod";
import { ComputerHostSchema, DeploymentSettingsSchema } from "../account/me.ts";

const UpdateInput = z.object({
  signupsEnabled: z.boolean().optional(),
  signupAllowlist: z.array(z.string()).optional(),
  computerHost: ComputerHostSchema.nullish(),
});

export const deployment = {
  get: oc.output(DeploymentSettingsSchema),
  update: oc.input(UpdateInput).output(DeploymentSettingsSchema),
};
