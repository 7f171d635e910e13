import { oc } from "@orpc/contract";
import { z } from "zod";
import { SignupSurveySchema } from "../account/signup-survey.ts";
import { Id } from "../primitives.ts";
import { BotTargetInput, Ok } from "./targets.ts";

const AppConnectedInput = BotTargetInput.extend({
  threadId: Id.optional(),
  messageId: Id.optional(),
  provider: z.string(),
  connectorId: z.string().default("composio"),
});

/** The survey after sign-up, and the first steps with a new bot. */
export const onboarding = {
  signupSurvey: oc.input(SignupSurveySchema).output(Ok),
  start: oc.input(BotTargetInput).output(Ok),
  promptFocus: oc.input(BotTargetInput).output(Ok),
  choose: oc.input(BotTargetInput.extend({ optionId: z.string() })).output(Ok),
  dismissFocus: oc.input(BotTargetInput).output(Ok),
  appConnected: oc.input(AppConnectedInput).output(Ok),
};
