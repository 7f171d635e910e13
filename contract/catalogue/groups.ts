import { oc } from "@orpc/contract";
import { z } from "zod";
import { CreateGroupInput, GroupSchema, UpdateGroupInput } from "../bots/groups.ts";
import { GroupDetailSchema } from "../messages/group-detail.ts";
import { GroupTargetInput, Ok } from "./targets.ts";

export const groups = {
  create: oc.input(CreateGroupInput).output(GroupSchema),
  list: oc.output(z.array(GroupSchema)),
  listArchived: oc.output(z.array(GroupSchema)),
  get: oc.input(GroupTargetInput).output(GroupDetailSchema),
  duplicate: oc.input(GroupTargetInput).output(GroupSchema),
  update: oc.input(UpdateGroupInput).output(GroupSchema),
  archive: oc.input(GroupTargetInput).output(Ok),
  restore: oc.input(GroupTargetInput).output(Ok),
  remove: oc.input(GroupTargetInput).output(Ok),
};
