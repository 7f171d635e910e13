import { useEffect } from "react";
import { later } from "#ui/frame/later.tsx";
import { openWantedScreen } from "#ui/frame/sign-in-routes.ts";

const SignupSurvey = later(async () => {
  const { SignupSurvey: Survey } =
    await import("#features/account/survey/signup-survey-screen.tsx");
  return Survey;
});

export default function SignupSurveyRoute() {
  // However the survey is left, also before it has loaded.
  useEffect(() => openWantedScreen, []);
  return <SignupSurvey />;
}
