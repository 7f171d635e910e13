import { oc } from "@orpc/contract";
import { z } from "zod";
import { MeSchema } from "../account/me.ts";
import { AvatarStyleSchema } from "../bots/bot.ts";
import { TimeZoneSchema } from "../bots/time-zone-schema.ts";

const UpdateInput = z
  .object({
    avatarStyle: AvatarStyleSchema.optional(),
    timezone: TimeZoneSchema.nullish(),
  })
  .refine(({ avatarStyle, timezone }) => avatarStyle !== undefined || timezone !== undefined, {
    error: "Nothing to update",
  });

export const preferences = {
  update: oc.input(UpdateInput).output(MeSchema),
  adoptTimezone: oc.input(z.object({ timezone: TimeZoneSchema })).output(MeSchema),
};
