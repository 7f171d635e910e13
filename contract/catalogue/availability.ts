import { oc } from "@orpc/contract";
import { z } from "zod";
import { Id } from "../primitives.ts";
import {
  AccountItemSchema,
  AvailabilityKindSchema,
  SpaceAvailabilitySchema,
} from "../work/skills.ts";
import { Ok } from "./targets.ts";

const ItemTarget = z.object({ kind: AvailabilityKindSchema, id: Id });

/** In which spaces the account's skills, MCP servers and installs can be used. */
export const availability = {
  set: oc.input(SpaceAvailabilitySchema.extend(ItemTarget.shape)).output(SpaceAvailabilitySchema),
  items: oc.output(z.array(AccountItemSchema)),
  chooseForSpace: oc
    .input(z.object({ spaceId: Id, items: z.array(ItemTarget).max(500) }))
    .output(Ok),
};
