import { oc } from "@orpc/contract";
import { z } from "zod";
import { SecurityEventListInputSchema, SecurityEventSchema } from "../account/security-events.ts";

export const security = {
  events: oc.input(SecurityEventListInputSchema).output(z.array(SecurityEventSchema)),
};
