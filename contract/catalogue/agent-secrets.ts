/*
 * Declares how the agent secrets are listed, stored and removed; put answers with the same schema
 * that list uses per entry.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { Id } from "../primitives.ts";
import { AgentSecretInputSchema, AgentSecretSchema } from "../tools/secrets.ts";
import { Ok } from "./targets.ts";

export const agentSecrets = {
  list: oc.output(z.array(AgentSecretSchema)),
  put: oc.input(AgentSecretInputSchema).output(AgentSecretSchema),
  remove: oc.input(z.object({ id: Id })).output(Ok),
};
