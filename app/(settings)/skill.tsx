import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { SkillScreen } = await import("#features/models/integrations/skills/skill-screen.tsx");
  return SkillScreen;
});
