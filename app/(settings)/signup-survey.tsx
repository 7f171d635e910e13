import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { SignupSurvey } = await import("#features/account/survey/signup-survey-screen.tsx");
  return SignupSurvey;
});
