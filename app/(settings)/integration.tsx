import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { AppScreen } = await import("#features/models/integrations/apps/app-screen.tsx");
  return AppScreen;
});
