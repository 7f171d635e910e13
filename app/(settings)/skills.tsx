import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function SkillsRoute() {
  return <PlainScreen title="Skills" />;
}
