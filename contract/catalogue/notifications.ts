import { oc } from "@orpc/contract";
import { z } from "zod";
import { Ok } from "./targets.ts";

const environment = z.enum(["sandbox", "production"]);

/** The push transports that the server offers. */
const PushCapabilities = z.object({
  expo: z.boolean(),
  apns: z.object({ environment, topic: z.string() }).nullable(),
});

const RegisterPushInput = z.object({
  token: z.string().min(8).max(512).regex(/^\S+$/),
  transport: z.enum(["expo", "apns"]).optional(),
  environment: environment.optional(),
});

export const notifications = {
  capabilities: oc.output(PushCapabilities),
  registerPush: oc.input(RegisterPushInput).output(Ok),
  unregisterPush: oc.output(Ok),
};
