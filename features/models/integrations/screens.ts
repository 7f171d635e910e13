/** What `loadScreens` brings. */
export { AddIntegration } from "./apps/add-screen.tsx";
export { AppScreen } from "./apps/app-screen.tsx";
export { Integrations } from "./apps/integrations-screen.tsx";
export { PluginScreen } from "./plugin/plugin-screen.tsx";
export { SkillScreen } from "./skills/skill-screen.tsx";
export { SkillsScreen } from "./skills/skills-screen.tsx";
