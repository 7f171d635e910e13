import {
  SIGNUP_SURVEY_TEAM_SIZES,
  type SignupSurvey,
  signupSurveyAsksTeamSize,
  signupSurveyTeamSizeLabel,
} from "#contract/account/signup-survey.ts";

export const SIGNUP_SURVEY_TEAM_SIZE_CHOICES = SIGNUP_SURVEY_TEAM_SIZES.map((key) => ({
  key,
  label: signupSurveyTeamSizeLabel(key),
}));

/** Leaves out what was not answered, and a team's size that the form no longer shows. */
export function signupSurveyAnswers({ use, teamSize, ...texts }: SignupSurvey): SignupSurvey {
  const reason = texts.reason?.trim();
  const source = texts.source?.trim();
  return {
    ...(reason && { reason }),
    ...(use && { use }),
    ...(teamSize && signupSurveyAsksTeamSize(use) && { teamSize }),
    ...(source && { source }),
  };
}
