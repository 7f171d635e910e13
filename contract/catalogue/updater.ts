import { oc } from "@orpc/contract";
import {
  ServerUpdateCheckSchema,
  ServerUpdateRequestSchema,
  ServerUpdateRunSchema,
  ServerUpdateStatusSchema,
} from "../account/server-updates.ts";

/** A self-hosted server's own updates. */
export const updater = {
  status: oc.output(ServerUpdateStatusSchema),
  check: oc.input(ServerUpdateRequestSchema).output(ServerUpdateCheckSchema),
  apply: oc.input(ServerUpdateRequestSchema).output(ServerUpdateRunSchema),
};
