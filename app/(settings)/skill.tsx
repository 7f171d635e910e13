import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function SkillRoute() {
  return <PlainScreen title="Skill" />;
}
