import { z } from "zod";
import {
  SIGNUP_SURVEY_REASON_MAX_LENGTH,
  SIGNUP_SURVEY_SOURCE_MAX_LENGTH,
} from "../text-limits.ts";

/** What the user will use the service for. */
export const SIGNUP_SURVEY_USES = ["personal", "work", "both"] as const;
export type SignupSurveyUse = (typeof SIGNUP_SURVEY_USES)[number];

export const SIGNUP_SURVEY_TEAM_SIZES = ["1", "2-10", "11-50", "51-200", "201+"] as const;
export type SignupSurveyTeamSize = (typeof SIGNUP_SURVEY_TEAM_SIZES)[number];

/** Every question may be skipped. */
export const SignupSurveySchema = z.object({
  /** What the user most wants help with. */
  reason: z.string().trim().max(SIGNUP_SURVEY_REASON_MAX_LENGTH).optional(),
  use: z.enum(SIGNUP_SURVEY_USES).optional(),
  teamSize: z.enum(SIGNUP_SURVEY_TEAM_SIZES).optional(),
  /** Where the user heard of the service. */
  source: z.string().trim().max(SIGNUP_SURVEY_SOURCE_MAX_LENGTH).optional(),
});
export type SignupSurvey = z.infer<typeof SignupSurveySchema>;

export function signupSurveyTeamSizeLabel(size: SignupSurveyTeamSize): string {
  return size === "201+" ? "200+" : size.replace("-", "\u2013");
}

export function signupSurveyAsksTeamSize(use?: SignupSurveyUse): boolean {
  return use === "work" || use === "both";
}
