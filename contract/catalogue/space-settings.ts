import { oc } from "@orpc/contract";
import { z } from "zod";
import { SpaceSettingSchema } from "../primitives.ts";

/** The settings that a space has of its own. The others follow the account. */
export const spaceSettings = {
  overrides: oc.output(z.array(SpaceSettingSchema)),
  setOverride: oc
    .input(z.object({ setting: SpaceSettingSchema, enabled: z.boolean() }))
    .output(z.array(SpaceSettingSchema)),
};
