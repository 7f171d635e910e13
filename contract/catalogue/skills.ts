/*
 * Declares the calls for teaching a bot a skill, running it as a test and removing it. Listing and
 * starting are addressed by bot, since no skill is chosen yet; the others take the skill's id.
 * Most steps answer with the whole skill, so a caller can replace its copy after each one.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { Id } from "../primitives.ts";
import { SkillPlaybookSchema, TaughtSkillSchema } from "../work/skills.ts";
import { TeachRecordingEventSchema } from "../work/teach-recordings.ts";
import { BotTargetInput, Ok } from "./targets.ts";

const SkillTargetInput = z.object({ skillId: Id });
/**
 * Shared by `updateDraft` and `save`. It may be left out, and no length is checked here.
 */
const name = z.string().optional();

/** Skills that a user teaches a bot by demonstration. */
export const skills = {
  list: oc.input(BotTargetInput).output(z.array(TaughtSkillSchema)),
  get: oc.input(SkillTargetInput).output(TaughtSkillSchema),
  start: oc
    .input(BotTargetInput.extend({ goal: z.string().min(1).max(4000) }))
    .output(TaughtSkillSchema),
  appendEvent: oc
    .input(SkillTargetInput.extend({ event: TeachRecordingEventSchema }))
    .output(TaughtSkillSchema),
  snapshot: oc.input(SkillTargetInput).output(TaughtSkillSchema),
  stop: oc.input(SkillTargetInput).output(TaughtSkillSchema),
  updateDraft: oc
    .input(SkillTargetInput.extend({ name, playbook: SkillPlaybookSchema }))
    .output(TaughtSkillSchema),
  save: oc.input(SkillTargetInput.extend({ name })).output(TaughtSkillSchema),
  testRun: oc
    .input(SkillTargetInput.extend({ prompt: z.string().optional() }))
    .output(z.object({ runId: Id })),
  remove: oc.input(SkillTargetInput).output(Ok),
};
