import { loadScreens } from "#features/models/integrations/load-screens.ts";
import { later } from "#ui/frame/later.tsx";

export default later(async () => (await loadScreens()).SkillsScreen);
