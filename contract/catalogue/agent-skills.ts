/*
 * Declares the calls that read and change skill documents. The list gives catalogue entries,
 * whereas get, create and update answer with the full skill schema.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { Id } from "../primitives.ts";
import {
  AgentSkillCatalogEntrySchema,
  AgentSkillSchema,
  CreateAgentSkillInput,
  UpdateAgentSkillInput,
} from "../work/skills.ts";
import { Ok } from "./targets.ts";

/**
 * Either key is enough, and both may be sent. A name of three spaces passes min(1) but trims to
 * nothing, so it needs a skillId beside it.
 */
const GetInput = z
  .object({ skillId: Id.optional(), name: z.string().min(1).max(80).optional() })
  .refine(({ skillId, name }) => skillId !== undefined || Boolean(name?.trim()), {
    path: ["skillId"],
    error: "Provide skillId or name",
  });

/** Skill documents, each with a name, a description and its text. */
export const agentSkills = {
  list: oc.output(z.array(AgentSkillCatalogEntrySchema)),
  get: oc.input(GetInput).output(AgentSkillSchema),
  create: oc.input(CreateAgentSkillInput).output(AgentSkillSchema),
  update: oc.input(UpdateAgentSkillInput).output(AgentSkillSchema),
  remove: oc.input(z.object({ skillId: Id })).output(Ok),
};
