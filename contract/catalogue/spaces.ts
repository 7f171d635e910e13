/*
 * Declares the calls that list, create, rename and remove spaces.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { SpaceNavigationSchema, SpaceSchema } from "../bots/spaces.ts";
import { Id } from "../primitives.ts";
import { SPACE_NAME_MAX_LENGTH } from "../text-limits.ts";
import { Ok } from "./targets.ts";

/**
 * Trimming comes before the length checks: "  Home " becomes "Home", while a name of spaces alone
 * is refused. Creating and renaming share the rule.
 */
const name = z.string().trim().min(1).max(SPACE_NAME_MAX_LENGTH);

export const spaces = {
  list: oc.output(SpaceNavigationSchema),
  create: oc.input(z.object({ name })).output(SpaceSchema),
  rename: oc.input(z.object({ spaceId: Id, name })).output(z.object({ id: Id, name: z.string() })),
  /** The answer names the space that the client selects next. */
  remove: oc.input(z.object({ spaceId: Id })).output(Ok.extend({ activeSpaceId: Id })),
};
