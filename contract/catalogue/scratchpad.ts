import { oc } from "@orpc/contract";
import { z } from "zod";
import { Id } from "../primitives.ts";
import { SCRATCHPAD_NOTES_MAX_LENGTH, SCRATCHPAD_TITLE_MAX_LENGTH } from "../text-limits.ts";
import {
  CreateScratchpadItemInput,
  ScratchpadItemSchema,
  ScratchpadItemStatusSchema,
} from "../work/scratchpad.ts";
import { BotTargetInput, Ok } from "./targets.ts";

const ListInput = BotTargetInput.extend({
  status: ScratchpadItemStatusSchema.optional(),
  includeDone: z.boolean().optional(),
});

const UpdateInput = z.object({
  itemId: Id,
  title: z.string().min(1).max(SCRATCHPAD_TITLE_MAX_LENGTH).optional(),
  status: ScratchpadItemStatusSchema.optional(),
  notes: z.string().max(SCRATCHPAD_NOTES_MAX_LENGTH).optional(),
});

/** A bot's open items. */
export const scratchpad = {
  list: oc.input(ListInput).output(z.array(ScratchpadItemSchema)),
  create: oc.input(CreateScratchpadItemInput).output(ScratchpadItemSchema),
  update: oc.input(UpdateInput).output(ScratchpadItemSchema),
  remove: oc.input(z.object({ itemId: Id })).output(Ok),
};
