import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { SkillsScreen } = await import("#features/models/integrations/skills/skills-screen.tsx");
  return SkillsScreen;
});
