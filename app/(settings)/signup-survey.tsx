import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function SignupSurveyRoute() {
  return <PlainScreen title="Welcome to Velmorix" />;
}
