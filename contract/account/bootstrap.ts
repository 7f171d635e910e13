/*
 * Checks the single reply from which a client starts, by composing the schemas of the account,
 * bots, groups, thread, routines and spaces. The lists may be empty but not missing; `thread` may
 * be null, but its key must be present.
 */
import { z } from "zod";
import { BotSchema } from "../bots/bot.ts";
import { BotSectionSchema, GroupSchema } from "../bots/groups.ts";
import { SpaceSchema } from "../bots/spaces.ts";
import { ThreadSnapshotSchema } from "../messages/message.ts";
import { RoutineSchema } from "../work/routines.ts";
import { MeSchema } from "./me.ts";

/** All that a client needs to draw its first screen. */
export const AppBootstrapSchema = z.object({
  me: MeSchema,
  bots: z.array(BotSchema),
  groups: z.array(GroupSchema),
  botSections: z.array(BotSectionSchema),
  archivedBots: z.array(BotSchema),
  archivedGroups: z.array(GroupSchema),
  thread: ThreadSnapshotSchema.nullable(),
  routines: z.array(RoutineSchema),
  spaces: z.array(SpaceSchema),
});
export type AppBootstrap = z.infer<typeof AppBootstrapSchema>;
